import { useLayoutEffect, useState } from 'react'
import { userPath } from '@/core/database/paths'
import type { SessionUser } from '@/core/records/user'
import { db, updateDocument } from '@/platform/database'
import { readStored, writeStored } from '@/platform/deviceStore'
import { useOnChange } from './state/useOnChange'

type Theme = 'light' | 'dark'

function toTheme(stored: string | null): Theme {
  return stored === 'dark' ? 'dark' : 'light'
}

/** The profile's theme. The device remembers it, and `index.html` applies that before anything is painted. */
export function useTheme({ uid, theme: own, isGhost }: SessionUser) {
  const [theme, setTheme] = useState(() => toTheme(readStored('theme')))

  useOnChange(isGhost ? undefined : own, (chosen) => chosen && setTheme(toTheme(chosen)))
  useLayoutEffect(() => {
    document.documentElement.classList.toggle('dark', theme === 'dark')
    writeStored('theme', theme)
  }, [theme])

  function toggleTheme() {
    const next = theme === 'dark' ? 'light' : 'dark'
    setTheme(next)
    if (isGhost) return
    updateDocument(db, userPath(uid), { theme: next }).catch((error: unknown) =>
      console.error('Nie udało się zapisać motywu w bazie:', error),
    )
  }

  return { theme, toggleTheme }
}

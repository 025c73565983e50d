import { useEffect, useEffectEvent } from 'react'
import { DEFAULT_LANGUAGE } from '@/core/languages'
import { userPath } from '@/core/paths'
import type { SessionUser } from '@/core/records/user'
import { db, updateDocument } from '@/platform/database'
import { useText } from '@/ui/useText'

/** Keeps in the profile in which language somebody last worked: pushes and mails reach him in it. */
export function useKeptLanguage({ uid, language: kept = DEFAULT_LANGUAGE }: SessionUser, isOwnSession: boolean) {
  const { language } = useText()
  const keep = useEffectEvent(() => {
    if (language === kept) return
    updateDocument(db, userPath(uid), { language }).catch((error: unknown) =>
      console.warn('[App] language not kept:', error),
    )
  })
  // Not when another of his devices has chosen another one.
  useEffect(() => {
    if (isOwnSession) keep()
  }, [isOwnSession, language])
}

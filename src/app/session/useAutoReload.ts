import { useEffect } from 'react'
import { appVersion } from '@/core/appVersion'
import { isNativeApp } from '@/platform/device'
import { outlivesPage, readStored, writeStored } from '@/platform/deviceStore'
import { useVersionCheck } from '../banners/useVersionCheck'
import { setPageEnding } from './pageEnd'

/** While nobody is signed in or signing in, a newer version is loaded unasked: once for each version. */
export function useAutoReload(isSignedOut: boolean): void {
  const newer = useVersionCheck(appVersion, isSignedOut && !isNativeApp())

  useEffect(() => {
    const key = `kelvo_auto_reload_${newer}`
    if (!isSignedOut || !newer || hasTyped() || readStored(key, 'session')) return
    writeStored(key, '1', 'session')
    if (!outlivesPage(key, 'session')) return
    setPageEnding(true)
    location.reload()
  }, [isSignedOut, newer])
}

const hasTyped = () => Array.from(document.querySelectorAll('input')).some(({ value }) => value)

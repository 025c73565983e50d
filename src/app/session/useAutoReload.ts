import { useEffect } from 'react'
import { appVersion } from '@/core/appVersion'
import { isNativeApp } from '@/platform/device'
import { readStored, writeStored } from '@/platform/deviceStore'
import { useVersionCheck } from '../banners/useVersionCheck'

/** While nobody is signed in nothing can be lost, so a newer version is loaded unasked: once for each version. */
export function useAutoReload(isSignedOut: boolean): void {
  const newer = useVersionCheck(appVersion, isSignedOut && !isNativeApp())

  useEffect(() => {
    const key = `kelvo_auto_reload_${newer}`
    if (!isSignedOut || !newer || readStored(key, 'session')) return
    writeStored(key, '1', 'session')
    if (readStored(key, 'session')) location.reload()
  }, [isSignedOut, newer])
}

import { useEffect, useState } from 'react'
import { isNewerVersion } from '@/core/appVersion'

const pollMs = 300_000
const versionCheckThrottleMs = 30_000

/** Null on any failure: the next check tries again. */
async function servedVersion(): Promise<string | null> {
  try {
    const reply = await fetch(`/version.json?t=${Date.now()}`, { cache: 'no-store' })
    const { version } = (reply.ok ? await reply.json() : {}) as { version?: unknown }
    return typeof version === 'string' ? version : null
  } catch {
    return null
  }
}

/** The version that the server has by now, once it is newer than the running one. */
export function useVersionCheck(currentVersion: string, enabled = true): string | null {
  const [newerVersion, setNewerVersion] = useState<string | null>(null)

  useEffect(() => {
    if (!enabled) return
    const watching = new AbortController()
    const { signal } = watching
    let checkedAt = 0

    async function check() {
      if (document.hidden || !navigator.onLine) return
      checkedAt = Date.now()
      const version = await servedVersion()
      if (version && !signal.aborted && isNewerVersion(version, currentVersion)) setNewerVersion(version)
    }

    function checkUnlessRecent() {
      if (Date.now() - checkedAt >= versionCheckThrottleMs) void check()
    }

    void check()
    const timer = setInterval(check, pollMs)
    window.addEventListener('online', check, { signal })
    window.addEventListener('focus', checkUnlessRecent, { signal })
    document.addEventListener('visibilitychange', checkUnlessRecent, { signal })
    return () => {
      clearInterval(timer)
      watching.abort()
    }
  }, [currentVersion, enabled])

  return newerVersion
}

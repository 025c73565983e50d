import { useEffect, useState } from 'react'

/** The present moment, renewed at the interval and on returning to the tab, whose timers sleep while it is hidden. */
export function useNow(intervalMs = 60_000): Date {
  const [now, setNow] = useState(() => new Date())

  useEffect(() => {
    const renew = () => setNow(new Date())
    // At once when a screen that waited hidden has missed it. The device's clock may have been put back.
    const timer = setTimeout(renew, Math.min(intervalMs, now.getTime() + intervalMs - Date.now()))
    document.addEventListener('visibilitychange', renew)
    return () => {
      clearTimeout(timer)
      document.removeEventListener('visibilitychange', renew)
    }
  }, [now, intervalMs])

  return now
}

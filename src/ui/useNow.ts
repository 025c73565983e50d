import { useEffect, useState } from 'react'

/** The present moment, renewed at the interval and on returning to the tab, whose timers sleep while it is hidden. */
export function useNow(intervalMs = 60_000): Date {
  const [now, setNow] = useState(() => new Date())

  useEffect(() => {
    const renew = () => setNow(new Date())
    const timer = setInterval(renew, intervalMs)
    document.addEventListener('visibilitychange', renew)
    return () => {
      clearInterval(timer)
      document.removeEventListener('visibilitychange', renew)
    }
  }, [intervalMs])

  return now
}

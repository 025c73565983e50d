import { useEffect, useState } from 'react'
import { useIsOnline } from './useIsOnline'

const longestHoldMs = 10_000

/**
 * Whether a window stays open since it is being stored: closed now, it would be stored all the same. Without a connection, or
 * with a large file, nobody knows how long that takes, so its author may then leave.
 */
export function useHeld(isStoring: boolean): boolean {
  const isOnline = useIsOnline()
  const [takesLong, setTakesLong] = useState(false)
  useEffect(() => {
    if (!isStoring) return
    const timer = setTimeout(setTakesLong, longestHoldMs, true)
    return () => {
      clearTimeout(timer)
      setTakesLong(false)
    }
  }, [isStoring])
  return isStoring && isOnline && !takesLong
}

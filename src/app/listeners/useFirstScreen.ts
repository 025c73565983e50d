import { useEffect, useState } from 'react'

const settlingMs = 500

/** True from when the first screen has stood for a moment: what is not needed for it starts only then. */
export function useFirstScreen(isReady: boolean): boolean {
  const [isDone, setDone] = useState(false)

  useEffect(() => {
    if (!isReady || isDone) return
    const timer = setTimeout(() => setDone(true), settlingMs)
    return () => clearTimeout(timer)
  }, [isReady, isDone])

  return isDone
}

import { useEffect, useState } from 'react'

/** Whole seconds that run down to 0 and stay there, and the way to start them anew. */
export function useCountdown(startSeconds = 0): [secondsLeft: number, start: (seconds: number) => void] {
  const [secondsLeft, setSecondsLeft] = useState(startSeconds)
  const isRunning = secondsLeft > 0

  useEffect(() => {
    if (!isRunning) return
    const timer = setInterval(() => setSecondsLeft((seconds) => Math.max(0, seconds - 1)), 1000)
    return () => clearInterval(timer)
  }, [isRunning])

  return [secondsLeft, setSecondsLeft]
}

import { useState } from 'react'
import { reportFailure } from './reportFailure'

/**
 * One record of a list is written at a time, and `writing` is its id: its buttons are locked meanwhile.
 * `write` says whether it succeeded; a failure is told by a toast.
 */
export function useWriting(tag: string) {
  const [writing, setWriting] = useState<string | null>(null)

  function write(id: string, action: () => Promise<unknown>): Promise<boolean> {
    setWriting(id)
    return action()
      .then(
        () => true,
        (error: unknown) => {
          reportFailure(tag, error)
          return false
        },
      )
      .finally(() => setWriting(null))
  }

  return { writing, write }
}

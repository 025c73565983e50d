import { createContext, useState } from 'react'
import { useNewest } from '../useNewest'

/** What is being recorded or written out for a field, and would be lost with it. */
export interface Speech {
  /** Resolves when its words stand in the field; false when the person would rather stay with them. */
  finish: () => Promise<boolean>
}

/** Tells a form of the speech in its fields, until the returned function is called. */
export const SpeechContext = createContext<(speech: Speech) => () => void>(() => () => {})

/**
 * For a form: `hear` goes to the `SpeechContext` around its fields. While `isSpoken`, closing asks first; saving awaits
 * `finish()`, and its button carries `data-zostaw-mikrofon`, so that no word is lost.
 */
export function useSpeechWithin() {
  const [speeches, setSpeeches] = useState<readonly Speech[]>([])
  const newest = useNewest(speeches)
  const [hear] = useState(() => (speech: Speech) => {
    setSpeeches((old) => [...old, speech])
    return () => setSpeeches((old) => old.filter((other) => other !== speech))
  })

  async function finish(): Promise<boolean> {
    for (const speech of newest.current) {
      if (!(await speech.finish())) return false
    }
    return true
  }

  return { hear, isSpoken: speeches.length > 0, finish }
}

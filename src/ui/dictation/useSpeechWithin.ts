import { createContext, useState } from 'react'

/** Tells a form that something is said into one of its fields and is no text yet, until the returned function is called. */
export const SpeechContext = createContext<() => () => void>(() => () => {})

/** For a form: `hear` goes to the `SpeechContext` around its fields. While `isSpoken`, closing asks first. */
export function useSpeechWithin() {
  const [count, setCount] = useState(0)
  const [hear] = useState(() => () => {
    setCount((before) => before + 1)
    return () => setCount((before) => before - 1)
  })
  return { hear, isSpoken: count > 0 }
}

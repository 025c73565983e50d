import { useState } from 'react'

/** Lets the root's state follow a value before anything is drawn. `follow` may call setters and nothing else. */
export function useOnChange<Value>(value: Value, follow: (value: Value) => void): void {
  const [known, setKnown] = useState(value)
  if (Object.is(known, value)) return
  setKnown(value)
  follow(value)
}

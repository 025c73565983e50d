import { useState } from 'react'

/** The same object for as long as its content is the same, so that nothing is worked out anew from an equal copy. */
export function useByValue<Value>(value: Value): Value {
  const [known, setKnown] = useState(value)
  if (known === value || JSON.stringify(known) === JSON.stringify(value)) return known
  setKnown(value)
  return value
}

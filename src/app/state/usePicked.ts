import { useState } from 'react'

/** These values of the root, in an object that stays the same for as long as none of them changes. */
export function usePicked<Values extends object, Name extends keyof Values>(
  values: Values,
  names: readonly Name[],
): Pick<Values, Name> {
  const [known, setKnown] = useState(() => pick(values, names))
  if (names.every((name) => Object.is(known[name], values[name]))) return known
  const picked = pick(values, names)
  setKnown(picked)
  return picked
}

function pick<Values extends object, Name extends keyof Values>(values: Values, names: readonly Name[]) {
  return Object.fromEntries(names.map((name) => [name, values[name]])) as Pick<Values, Name>
}

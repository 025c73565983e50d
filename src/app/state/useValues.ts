import { type Dispatch, type SetStateAction, useState } from 'react'

type Setters<Values> = {
  [Name in keyof Values & string as `set${Capitalize<Name>}`]: Dispatch<SetStateAction<Values[Name]>>
}

/** A `useState` for every row of a table: `{ view: 'list' }` gives `view` and `setView`. The setters never change. */
export function useValues<Values extends object>(initial: Values | (() => Values)): Values & Setters<Values> {
  const [values, setValues] = useState(initial)
  const [setters] = useState(() => settersOf(values, setValues))
  return { ...values, ...setters }
}

function settersOf<Values extends object>(values: Values, setValues: Dispatch<SetStateAction<Values>>) {
  const names = Object.keys(values) as (keyof Values & string)[]
  const setterOf = (name: keyof Values) => (change: unknown) =>
    setValues((all) => {
      const value = typeof change === 'function' ? change(all[name]) : change
      return Object.is(value, all[name]) ? all : { ...all, [name]: value }
    })
  return Object.fromEntries(
    names.map((name) => [`set${name[0].toUpperCase()}${name.slice(1)}`, setterOf(name)]),
  ) as Setters<Values>
}

import { useInsertionEffect, useState } from 'react'

type Handlers<Deps> = Record<string, (deps: Deps, ...args: never[]) => unknown>

export type Actions<Given> = {
  [Name in keyof Given]: Given[Name] extends (deps: never, ...args: infer Args) => infer Result
    ? (...args: Args) => Result
    : never
}

/**
 * Binds handlers `(deps, …args)`. The functions never change, and each call gets `deps` as last drawn.
 * They are for events and effects, not for working something out while drawing.
 */
export function useActions<Deps, Given extends Handlers<Deps>>(deps: Deps, handlers: Given): Actions<Given> {
  const [binding] = useState(() => bind(deps, handlers))
  // Runs before every other effect, those of the children included.
  useInsertionEffect(() => binding.renew(deps, handlers))
  return binding.actions
}

function bind<Deps, Given extends Handlers<Deps>>(deps: Deps, handlers: Given) {
  let latest = { deps, handlers }
  const entries = Object.keys(handlers).map((name) => [
    name,
    (...args: never[]) => latest.handlers[name](latest.deps, ...args),
  ])
  return {
    actions: Object.fromEntries(entries) as Actions<Given>,
    renew(deps: Deps, handlers: Given) {
      latest = { deps, handlers }
    },
  }
}

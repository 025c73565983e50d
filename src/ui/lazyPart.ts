import { type ComponentType, lazy } from 'react'

/** Of all screens that are loaded: `usePrefetch` fetches them after these, so that each opens without a connection too. */
export const lazyParts = new Set<() => Promise<unknown>>()

/** A part of a screen, such as a tab, for which its first drawing doesn't wait. */
export function lazyPart<Props>(fetchPart: () => Promise<ComponentType<Props>>) {
  const load = async () => ({ default: await fetchPart() })
  lazyParts.add(load)
  return lazy(load)
}

import { useSyncExternalStore } from 'react'

/** State that timers and microphones change, and that screens draw. */
export class Store<State extends object> {
  private readonly listeners = new Set<() => void>()

  constructor(private current: State) {}

  get = (): State => this.current

  set(changes: Partial<State>): void {
    this.current = { ...this.current, ...changes }
    for (const notify of this.listeners) notify()
  }

  subscribe = (listener: () => void): (() => void) => {
    this.listeners.add(listener)
    return () => void this.listeners.delete(listener)
  }
}

export function useStore<State extends object>({ subscribe, get }: Store<State>): State {
  return useSyncExternalStore(subscribe, get)
}

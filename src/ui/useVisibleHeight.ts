import { useSyncExternalStore } from 'react'

function subscribe(listener: () => void): () => void {
  const seen = globalThis.visualViewport
  seen?.addEventListener('resize', listener)
  return () => seen?.removeEventListener('resize', listener)
}

function visibleHeight(): string {
  const { visualViewport: seen } = globalThis
  // Enlarged by two fingers, a page shows less without a keyboard.
  return seen ? `${Math.round(seen.height * seen.scale)}px` : '100dvh'
}

/** Of what a phone shows of the page: its keyboard lies over the rest. */
export function useVisibleHeight(): string {
  return useSyncExternalStore(subscribe, visibleHeight)
}

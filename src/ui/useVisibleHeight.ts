import { useSyncExternalStore } from 'react'

function subscribe(listener: () => void): () => void {
  visualViewport?.addEventListener('resize', listener)
  return () => visualViewport?.removeEventListener('resize', listener)
}

/** Of what a phone shows of the page: its keyboard lies over the rest. */
export function useVisibleHeight(): string {
  return useSyncExternalStore(subscribe, () =>
    visualViewport ? `${Math.round(visualViewport.height * visualViewport.scale)}px` : '100dvh',
  )
}

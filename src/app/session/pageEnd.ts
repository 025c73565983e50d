// A page that is about to reload shows no sign-in screen: what somebody types there would go with it.
import { useSyncExternalStore } from 'react'

let isEnding = false
let redraw = () => {}

export function setPageEnding(ending: boolean): void {
  isEnding = ending
  redraw()
}

function subscribe(listener: () => void): () => void {
  redraw = listener
  return () => {
    redraw = () => {}
  }
}

/** For the one place that chooses between the two. */
export function usePageEnding(): boolean {
  return useSyncExternalStore(subscribe, () => isEnding)
}

import { useSyncExternalStore } from 'react'
import type { SetToast, ToastMessage } from '@/core/toastMessage'

let shown: ToastMessage | null = null
/** The one that stays, also while another covers it. */
let kept: ToastMessage | null = null
let redraw = () => {}

/** Replaces the toast on screen, from anywhere in the signed-in app; null hides it. */
export const setAiToast: SetToast = (toast) => {
  const isMeant = toast ? typeof toast === 'object' && toast.stays : shown === kept
  if (isMeant) kept = toast
  shown = toast ?? kept
  redraw()
}

function subscribe(listener: () => void): () => void {
  redraw = listener
  return () => {
    redraw = () => {}
    shown = kept = null
  }
}

/** For the one place that draws the toast. What it shows goes with it: the next person may not see it. */
export function useAiToast(): ToastMessage | null {
  return useSyncExternalStore(subscribe, () => shown)
}

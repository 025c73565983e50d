import { useSyncExternalStore } from 'react'
import type { SetToast, ToastMessage } from '@/core/toastMessage'

interface Toasts {
  passing: ToastMessage | null
  /** Until somebody closes it. */
  staying: ToastMessage | null
}

const none: Toasts = { passing: null, staying: null }

let toasts = none
let redraw = () => {}

function change(changes: Partial<Toasts>): void {
  toasts = { ...toasts, ...changes }
  redraw()
}

/** Replaces the toast on screen, from anywhere in the signed-in app; null hides it. */
export const setAiToast: SetToast = (toast) => {
  const stays = toast && typeof toast === 'object' && toast.stays
  change(stays ? { staying: toast } : { passing: toast })
}

export function closeStayingToast(): void {
  change({ staying: null })
}

function subscribe(listener: () => void): () => void {
  redraw = listener
  return () => {
    redraw = () => {}
    toasts = none
  }
}

/** For the one place that draws them. What they show goes with it: the next person may not see it. */
export function useAiToasts(): Toasts {
  return useSyncExternalStore(subscribe, () => toasts)
}

import { useSyncExternalStore } from 'react'
import type { SetToast, ToastMessage } from '@/ui/toastMessage'

interface Toasts {
  passing: Exclude<ToastMessage, string> | null
  /** Until somebody closes it. */
  staying: Exclude<ToastMessage, string> | null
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
  // An object of its own, so that the same words said again show for their full time.
  const news: Toasts['passing'] = typeof toast === 'string' ? { message: toast } : toast
  change(news?.stays ? { staying: news } : { passing: news })
}

export function closeStayingToast(): void {
  change({ staying: null })
}

/** One that stays until somebody closes it, or the returned function is called. */
export function showStayingToast(toast: Exclude<ToastMessage, string>): () => void {
  const staying = { ...toast, stays: true }
  setAiToast(staying)
  return () => void (toasts.staying === staying && closeStayingToast())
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

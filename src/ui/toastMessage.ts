export type ToastType = 'success' | 'error' | 'warning' | 'info' | 'ai'

/** The short notice that ends an action. A plain text, like a record without a type, speaks as the assistant. */
export type ToastMessage =
  | string
  | {
      type?: ToastType
      title?: string
      message: string
      /** Until it is closed, in a place of its own. */
      stays?: boolean
    }

/** Replaces the toast on screen; null hides it. */
export type SetToast = (toast: ToastMessage | null) => void

/** What came of an action, for a form to show under itself. It can be a toast as well. */
export interface ActionReport {
  type: 'success' | 'error'
  message: string
}

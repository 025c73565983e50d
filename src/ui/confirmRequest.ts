export type ConfirmType = 'question' | 'danger'

/** A yes-or-no question and what each answer does. */
export interface ConfirmRequest {
  message: string
  type?: ConfirmType
  confirmLabel?: string
  cancelLabel?: string
  /** A third button shows only with this label. */
  alternativeLabel?: string
  onConfirm: () => unknown
  onCancel?: () => unknown
  onAlternative?: () => unknown
  /** Takes the question back: nobody needs an answer any more. */
  until?: AbortSignal
}

/** Asks through the one confirm dialog of the application, which closes itself after the answer. */
export type RequestConfirm = (
  message: string,
  onConfirm: () => unknown,
  type?: ConfirmType,
  onCancel?: () => unknown,
  onAlternative?: () => unknown,
  until?: AbortSignal,
) => void

/** Asks, and gives the answer. */
export function isConfirmed(requestConfirm: RequestConfirm, question: string, type?: ConfirmType): Promise<boolean> {
  return new Promise((resolve) =>
    requestConfirm(
      question,
      () => resolve(true),
      type,
      () => resolve(false),
    ),
  )
}

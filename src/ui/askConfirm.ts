import type { ConfirmRequest } from '@/ui/confirmRequest'

type Ask = (request: ConfirmRequest) => void

let ask: Ask | null = null

/** For the one place that draws the questions. */
export function hearQuestions(listener: Ask): () => void {
  ask = listener
  return () => {
    if (ask === listener) ask = null
  }
}

/** Asks from anywhere in the signed-in app, and gives the answer. */
export function askConfirm(
  question: Omit<ConfirmRequest, 'onConfirm' | 'onCancel' | 'onAlternative'>,
): Promise<boolean> {
  return new Promise((resolve) => {
    if (!ask) return resolve(false)
    ask({ type: 'question', ...question, onConfirm: () => resolve(true), onCancel: () => resolve(false) })
  })
}

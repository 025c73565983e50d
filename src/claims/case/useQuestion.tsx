import { type ReactNode, useState } from 'react'
import type { ConfirmRequest } from '@/ui/confirmRequest'
import { ConfirmModal } from '@/ui/ConfirmModal'

interface Question {
  /** Resolves with the answer. */
  ask: (message: string) => Promise<boolean>
  question: ReactNode
}

/** Asks over the window before something is done that cannot be taken back. */
export function useQuestion(): Question {
  const [request, setRequest] = useState<ConfirmRequest | null>(null)

  function ask(message: string): Promise<boolean> {
    return new Promise((resolve) => {
      const answer = (isYes: boolean) => () => {
        setRequest(null)
        resolve(isYes)
      }
      setRequest({ message, type: 'danger', onConfirm: answer(true), onCancel: answer(false) })
    })
  }
  return { ask, question: request && <ConfirmModal isOpen {...request} /> }
}

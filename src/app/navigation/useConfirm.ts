import { useState } from 'react'
import type { ConfirmRequest, RequestConfirm } from '@/core/confirmRequest'
import { translate } from '@/core/text'

type Question = ConfirmRequest & { id: number }

let lastId = 0

/** Questions that are asked at once wait in line: each gets its own answer. */
export function useConfirm() {
  const [questions, setQuestions] = useState<Question[]>([])

  const requestConfirm: RequestConfirm = (message, onConfirm, type = 'question', onCancel, onAlternative) => {
    const id = nextId()
    const closingAfter = (answer?: () => unknown) => () => {
      setQuestions((waiting) => waiting.filter((question) => question.id !== id))
      void answer?.()
    }
    const question = {
      id,
      message,
      type,
      ...labelsOf(onAlternative !== undefined),
      onConfirm: closingAfter(onConfirm),
      onCancel: closingAfter(onCancel),
      onAlternative: closingAfter(onAlternative),
    }
    setQuestions((waiting) => [...waiting, question])
  }

  return { confirmDialog: questions.at(0), requestConfirm }
}

function nextId(): number {
  return ++lastId
}

/** Only the collision of two appointments has a third answer. The message cannot tell: it may hold a client's name. */
function labelsOf(isCollision: boolean) {
  if (!isCollision)
    return { confirmLabel: translate('sek.App.takPotwierdzam'), cancelLabel: translate('sek.App.anuluj') }
  return {
    confirmLabel: translate('app.confirmModalYes'),
    alternativeLabel: translate('app.confirmModalAdd'),
    cancelLabel: translate('app.confirmModalCancel'),
  }
}

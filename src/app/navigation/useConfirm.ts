import { useEffect, useState } from 'react'
import type { ConfirmRequest, RequestConfirm } from '@/ui/confirmRequest'
import { translate } from '@/core/texts/text'
import { hearQuestions } from '@/ui/askConfirm'

type Question = ConfirmRequest & { id: number }

let lastId = 0

/** Questions that are asked at once wait in line: each gets its own answer. */
export function useConfirm() {
  const [questions, setQuestions] = useState<Question[]>([])

  const [ask] = useState(() => (request: ConfirmRequest) => {
    const id = nextId()
    const closingAfter = (answer?: () => unknown) => () => {
      setQuestions((waiting) => waiting.filter((question) => question.id !== id))
      void answer?.()
    }
    const question = {
      ...labelsOf(request.onAlternative !== undefined),
      ...request,
      id,
      onConfirm: closingAfter(request.onConfirm),
      onCancel: closingAfter(request.onCancel),
      onAlternative: closingAfter(request.onAlternative),
    }
    setQuestions((waiting) => [...waiting, question])
    request.until?.addEventListener('abort', closingAfter())
  })
  useEffect(() => hearQuestions(ask), [ask])

  const requestConfirm: RequestConfirm = (message, onConfirm, type = 'question', onCancel, onAlternative, until) =>
    ask({ message, onConfirm, type, onCancel, onAlternative, until })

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

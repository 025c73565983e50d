import { closedOutcome } from '@/leads/emptyForms'
import { keepForm, keptForm } from '@/platform/keptForms'
import { OknoWynikuRozmowy } from '@/leads/meetings/OknoWynikuRozmowy'
import { handleSaveOutcome } from '@/leads/meetings/saveTaskResult'
import { rescheduleOutcomeItem } from '../handlers/calendarHandlers'
import { analyzeTextForCalendar } from '../handlers/captureHandlers'
import type { KeptOutcome } from '../state/keptWindows'
import type { BinderProps, Root } from '../root'
import { useActions } from '../useActions'

async function saveOutcome(root: Root, text: string) {
  const analyzeOutcome = (outcome: string, leadId: string) => analyzeTextForCalendar(root, outcome, leadId, true, true)
  const failure = await handleSaveOutcome({ ...root, analyzeOutcome }, text)
  if (!failure) keepOutcome(root, '')
  return failure
}

function keepOutcome({ user, outcomeModal }: Root, text: string) {
  keepForm(user.uid, 'outcome', text.trim() ? ({ request: outcomeModal, text } satisfies KeptOutcome) : null)
}

function reschedule(root: Root) {
  keepOutcome(root, '')
  rescheduleOutcomeItem(root)
}

function close(root: Root) {
  keepOutcome(root, '')
  root.setOutcomeModal(closedOutcome)
}

export default function TaskResult({ root }: BinderProps) {
  const { user, outcomeModal } = root
  const actions = useActions(root, { saveOutcome, keepOutcome, reschedule, close })
  const { request, text } = keptForm<KeptOutcome>(user.uid, 'outcome')

  return (
    outcomeModal.action && (
      <OknoWynikuRozmowy
        key={outcomeModal.meetingId}
        action={outcomeModal.action}
        needsConnection={!outcomeModal.isGlobal}
        kept={request?.meetingId === outcomeModal.meetingId ? text : undefined}
        onKeep={actions.keepOutcome}
        onSave={actions.saveOutcome}
        onReschedule={actions.reschedule}
        onClose={actions.close}
      />
    )
  )
}

import { closedOutcome } from '@/leads/emptyForms'
import { OknoWynikuRozmowy } from '@/leads/meetings/OknoWynikuRozmowy'
import { handleSaveOutcome } from '@/leads/meetings/saveTaskResult'
import { rescheduleOutcomeItem } from '../handlers/calendarHandlers'
import { analyzeTextForCalendar } from '../handlers/captureHandlers'
import type { BinderProps, Root } from '../root'
import { useActions } from '../useActions'

function saveOutcome(root: Root, text: string) {
  const analyzeOutcome = (outcome: string, leadId: string) => analyzeTextForCalendar(root, outcome, leadId, true, true)
  return handleSaveOutcome({ ...root, analyzeOutcome }, text)
}

export default function TaskResult({ root }: BinderProps) {
  const { outcomeModal, setOutcomeModal } = root
  const { action, leadId, meetingId, isGlobal } = outcomeModal
  const actions = useActions(root, { saveOutcome, rescheduleOutcomeItem })

  return (
    action && (
      <OknoWynikuRozmowy
        key={meetingId}
        action={action}
        taskName={`${leadId ?? 'global'} ${meetingId}`}
        needsConnection={!isGlobal}
        onSave={actions.saveOutcome}
        onReschedule={actions.rescheduleOutcomeItem}
        onClose={() => setOutcomeModal(closedOutcome)}
      />
    )
  )
}

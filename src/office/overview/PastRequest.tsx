import type { Stored } from '@/core/database/documents'
import { personLabel } from '@/core/people/people'
import type { SecretariatRequest } from '@/core/records/secretariat'
import { formatRecentTime } from '@/core/time/formatDates'
import { AttachmentLink } from '@/secretariat/AttachmentLink'
import { MatterRow } from '@/secretariat/MatterRow'
import { formatDelay, type ThreadAuthor } from '@/secretariat/requests'
import { TaskThread } from '@/secretariat/TaskThread'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import type { Tone } from '@/ui/tones'
import { useText } from '@/ui/useText'

interface Props {
  request: Stored<SecretariatRequest>
  user: ThreadAuthor
  onAnswer: () => void
}

const states: Record<SecretariatRequest['status'], [tone: Tone, labelKey: string]> = {
  open: ['warning', 'office.waiting'],
  approved: ['success', 'secretariat.approved'],
  acknowledged: ['info', 'secretariat.ack'],
  withdrawn: ['neutral', 'secretariat.withdrawn'],
  rejected: ['danger', 'secretariat.rejected'],
}

export function PastRequest({ request, user, onAnswer }: Props) {
  const { status, urgency, question, answer, leadName, assistantName, assistantEmail, createdAt, decidedAt } = request
  const { t } = useText()
  const [tone, labelKey] = states[status] ?? states.rejected

  return (
    <MatterRow
      title={question}
      tone={status === 'open' ? 'warning' : undefined}
      badges={
        <>
          <Badge tone={tone}>{t(labelKey)}</Badge>
          {urgency === 'urgent' && <Badge tone="danger">{t('secretariat.urgent')}</Badge>}
        </>
      }
      quote={answer}
      actions={status === 'open' && <Button onClick={onAnswer}>{t('office.answer')}</Button>}
      meta={
        <>
          {leadName || '—'} {t('office.from')} {assistantName || personLabel(assistantEmail)} ·{' '}
          {formatRecentTime(createdAt)}
          {decidedAt && ` → ${formatRecentTime(decidedAt)} `}
          {decidedAt && status !== 'withdrawn' && <Badge>{formatDelay(createdAt, decidedAt)}</Badge>}{' '}
          <AttachmentLink attachment={request.attachment} />
        </>
      }
    >
      <TaskThread task={request} user={user} side="boss" kind="request" />
    </MatterRow>
  )
}

import {
  CalendarClock,
  FolderOpen,
  IdCard,
  Mail,
  MessageCircleQuestion,
  MessageSquare,
  NotebookPen,
} from 'lucide-react'
import { allowsScope } from '@/core/people/delegationRules'
import { Button } from '@/ui/Button'
import type { Icon } from '@/ui/icon'
import { IconButton } from '@/ui/IconButton'
import { useText } from '@/ui/useText'
import type { AppointmentItem, SecretariatQueueItem } from '../workQueue'
import { isClientMeeting } from './queueLists'

export interface QueueHandlers {
  onCall: (item: SecretariatQueueItem) => void
  onText: (item: SecretariatQueueItem) => void
  onEmail: (item: SecretariatQueueItem) => void
  onNote: (item: SecretariatQueueItem) => void
  onEditMeeting: (item: AppointmentItem) => void
  onBriefing?: (item: AppointmentItem) => void
  /** The client's own adviser decides it, in whosever calendar the appointment stands. */
  mayOpenLead: (leadId: string) => boolean
  onOpenLead: (leadId: string) => void
  onAsk: (item: SecretariatQueueItem) => void
}

interface Props {
  item: SecretariatQueueItem
  on: QueueHandlers
  /** The call card has larger buttons of its own for moving the meeting and asking the adviser. */
  inCard?: boolean
}

interface Action {
  icon: Icon
  label: string
  /** Where there is room for more words. */
  hint?: string
  onClick: () => void
}

/** What can be done for the client of an item, as far as his adviser allows it. */
export function QueueActions({ item, on, inCard }: Props) {
  const { t } = useText('secretariat')
  const meeting = isClientMeeting(item) ? item : null
  const { leadId } = item
  const { onBriefing } = on
  const actions: (Action | false | '' | null | undefined)[] = [
    item.leadPhone && { icon: MessageSquare, label: t('smsShort'), hint: t('sendSms'), onClick: () => on.onText(item) },
    item.leadEmail &&
      allowsScope(item, 'notes') && {
        icon: Mail,
        label: t('emailShort'),
        hint: t('writeEmail'),
        onClick: () => on.onEmail(item),
      },
    leadId && { icon: NotebookPen, label: t('addNote'), onClick: () => on.onNote(item) },
    meeting &&
      !inCard && { icon: CalendarClock, label: t('editMeetingShort'), onClick: () => on.onEditMeeting(meeting) },
    ...(onBriefing
      ? [
          meeting && {
            icon: FolderOpen,
            label: t('briefing'),
            hint: t('briefingHint'),
            onClick: () => onBriefing(meeting),
          },
        ]
      : []),
    leadId && on.mayOpenLead(leadId) && { icon: IdCard, label: t('openCard'), onClick: () => on.onOpenLead(leadId) },
    !inCard && { icon: MessageCircleQuestion, label: t('otherQuestion'), onClick: () => on.onAsk(item) },
  ]

  return actions.map((action, place) => {
    // In a list each keeps its place, so that the buttons stand one under the other.
    if (!action) return !inCard && <span key={place} className="icon-button invisible" data-size="sm" />
    const { hint, label, ...button } = action
    return inCard ? (
      <Button key={place} size="lg" title={hint} {...button}>
        {label}
      </Button>
    ) : (
      <IconButton key={place} size="sm" label={label} {...button} />
    )
  })
}

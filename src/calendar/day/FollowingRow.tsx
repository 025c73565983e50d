import { ChevronRight, Lock, Trash2, UserRound } from 'lucide-react'
import { topicInWords } from '@/core/leads/leadVocabulary'
import { translateMask } from '@/core/leads/maskLead'
import { type DayItemActions, noteOf, quotedNoteOf } from '@/core/time/dayItems'
import { isIsoDay } from '@/core/time/days'
import { weekdayName } from '@/core/time/formatDates'
import { getAgentColor } from '@/core/people/people'
import type { CalendarItem } from '@/core/records/calendar'
import { IconButton } from '@/ui/IconButton'
import { ListRow } from '@/ui/ListRow'
import { useText } from '@/ui/useText'
import { EditButton } from './EditButton'
import { isTitledByNote } from './followingDays'
import { KindTile } from './KindTile'
import { OwnerName } from './OwnerName'

interface Props extends DayItemActions {
  item: CalendarItem
  owner?: string
}

export function FollowingRow({ item, owner, onOpen, onEdit, onDelete }: Props) {
  const { t } = useText()
  const isPrivate = item.isGlobalEvent || item.isVoiceTask
  const Sign = isPrivate ? Lock : UserRound
  const topic = item.isVoiceTask ? item.leadName : topicInWords(item.topic)
  const [title, note] = isTitledByNote(item) ? [noteOf(item), ''] : [topic, quotedNoteOf(item)]

  return (
    <ListRow
      className="narrow:[&_.truncate]:whitespace-normal"
      onClick={onOpen}
      edge={owner && getAgentColor(item.user)}
      title={title || t('tasks.defaultTask')}
      text={
        <>
          <Sign size={12} className="mr-1 inline align-[-1px]" />
          {isPrivate ? t('tasks.privateTask') : translateMask(item.leadName) || t('tasks.defaultTask')}
          {note && <span className="ml-2">{note}</span>}
        </>
      }
      leading={
        <>
          <DayBadge day={item.date ?? ''} />
          <span className="narrow:hidden">
            <KindTile topic={item.topic} />
          </span>
          <span className="num w-10 flex-none text-sm text-soft">{item.time || t('tasks.noTime')}</span>
        </>
      }
    >
      {owner && <OwnerName email={item.user}>{owner}</OwnerName>}
      <EditButton onEdit={onEdit} />
      {/* It has no window in which it could be deleted. */}
      {item.isVoiceTask && <IconButton size="sm" idle icon={Trash2} label={t('common.delete')} onClick={onDelete} />}
      <ChevronRight className={onOpen ? 'flex-none text-faint narrow:hidden' : 'invisible flex-none narrow:hidden'} />
    </ListRow>
  )
}

function DayBadge({ day }: { day: string }) {
  const [, month, dayOfMonth] = day.split('-')
  return (
    <span className="flex w-11 flex-none flex-col items-center">
      {isIsoDay(day) && <span className="text-2xs text-muted">{weekdayName(new Date(day).getUTCDay(), 'short')}</span>}
      <b className="num max-w-full truncate text-sm font-semibold">{dayOfMonth ? `${dayOfMonth}.${month}` : day}</b>
    </span>
  )
}

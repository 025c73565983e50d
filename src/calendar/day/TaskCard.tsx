import type { ReactNode } from 'react'
import { translateMask } from '@/core/leads/maskLead'
import { type DayItemActions, quotedNoteOf } from '@/core/time/dayItems'
import { meetingTypeLabel } from '@/core/leads/leadVocabulary'
import { getAgentColor } from '@/core/people/people'
import type { CalendarItem } from '@/core/records/calendar'
import { Button } from '@/ui/Button'
import { classes } from '@/ui/classes'
import { pressableRow } from '@/ui/pressableRow'
import { useText } from '@/ui/useText'
import { EditButton } from './EditButton'
import { EndingButtons } from './EndingButtons'
import { KindTile } from './KindTile'
import { OwnerName } from './OwnerName'

interface Props extends DayItemActions {
  item: CalendarItem
  when: ReactNode
  /** The screen's own words for an item without a topic or a note, and for deleting. */
  words: { noTopic: string; noNote: string; remove: string }
  /** Named where the items of several people meet. */
  owner?: string
  /** Instead of the kind's. */
  tile?: ReactNode
  className?: string
}

/** An item of the day's plan, with what ends it. */
export function TaskCard({ item, when, words, owner, tile, className, onOpen, onEdit, onDone, onDelete }: Props) {
  const { t } = useText()
  const name = translateMask(item.leadName) || t('dashboard.privateTask')
  const note = quotedNoteOf(item)

  return (
    <li
      {...pressableRow(onOpen)}
      aria-label={name}
      style={owner ? { borderLeft: `3px solid ${getAgentColor(item.user)}` } : undefined}
      className={classes(
        'panel flex min-w-0 flex-col px-3 py-2.5',
        onOpen && 'cursor-pointer transition-colors hover:border-line-strong',
        className,
      )}
    >
      <div className="-mr-1.5 flex min-h-7 items-center gap-2">
        {tile ?? <KindTile topic={item.topic} />}
        <div className="flex min-w-0 flex-1 flex-wrap items-baseline gap-x-2">
          <b className="num text-sm font-semibold">{when}</b>
          <span className="caption min-w-16 flex-1 truncate">{meetingTypeLabel(item.topic, t) || words.noTopic}</span>
        </div>
        <EditButton onEdit={onEdit} />
      </div>
      <div className="mt-2 flex items-baseline justify-between gap-2">
        <h3 className="truncate font-semibold">{name}</h3>
        {owner && <OwnerName email={item.user}>{owner}</OwnerName>}
      </div>
      <p className="mt-0.5 line-clamp-2 text-sm wrap-break-word text-muted">{note || words.noNote}</p>
      <EndingButtons onDone={onDone} className="mt-auto pt-2.5">
        <Button size="sm" variant="ghost" onClick={onDelete}>
          {words.remove}
        </Button>
      </EndingButtons>
    </li>
  )
}

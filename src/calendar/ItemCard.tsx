import { Briefcase, UserRound, UsersRound } from 'lucide-react'
import type { CSSProperties } from 'react'
import { meetingTypeLabel } from '@/core/leadVocabulary'
import type { CalendarItem } from '@/core/records/calendar'
import type { Translate } from '@/core/text'
import { Button } from '@/ui/Button'
import { classes } from '@/ui/classes'
import { itemKind } from './calendarItem'
import { movable, movableLook } from './movable'

interface Props {
  item: CalendarItem
  color: string
  /** The description ends after two lines. */
  isCut: boolean
  /** From the column: a week may hold hundreds of cards, and each would listen for the language. */
  t: Translate
  onOpen: (item: CalendarItem) => void
  onBriefing: (item: CalendarItem) => unknown
}

const kinds = {
  business: { Icon: Briefcase, nameKey: 'sek.CalendarView.sluzbowe' },
  own: { Icon: UserRound, nameKey: 'calendar.task' },
  meeting: { Icon: UsersRound, nameKey: null },
}

export function ItemCard({ item, color, isCut, t, onOpen, onBriefing }: Props) {
  const { time = '', endTime = '', completed } = item
  const kind = itemKind(item)
  const { Icon, nameKey } = kinds[kind]
  const struck = completed && 'line-through decoration-faint'

  return (
    <article
      {...movable(item, () => onOpen(item))}
      style={{ '--edge': completed ? 'var(--color-line-strong)' : color } as CSSProperties}
      className={classes(
        'flex-none rounded-md pt-1.5 pr-2 pb-2 pl-2.75 text-xs/4 text-muted [contain-intrinsic-size:auto_4.5rem] [content-visibility:auto]',
        'shadow-[inset_3px_0_var(--edge)] inset-ring inset-ring-line data-item:hover:inset-ring-line-field',
        !completed && (kind === 'business' ? 'bg-info-soft' : 'bg-surface'),
        movableLook,
      )}
    >
      <div className="num flex items-center justify-between gap-1">
        <span>{time && endTime > time ? `${time} → ${endTime}` : time}</span>
        <Icon size={14} />
      </div>
      <strong
        className={classes(
          'block truncate text-sm/4.5',
          struck || 'text-text',
          completed ? 'font-medium' : 'font-semibold',
        )}
      >
        {nameKey ? t(nameKey) : item.leadName}
      </strong>
      <p className={classes('wrap-anywhere', isCut ? 'line-clamp-2' : 'whitespace-pre-line', struck)}>
        {item.notes?.replace('🤖 ', '') || meetingTypeLabel(item.topic, t) || t('calendar.noDesc')}
      </p>
      {kind === 'meeting' && !completed && !item._rodoBusy && (
        <Button
          size="sm"
          className="relative mt-1.5 h-7 max-w-full px-2 max-md:after:absolute max-md:after:-inset-2 md:h-6"
          title={t('meetingBriefing.labelMeeting')}
          onClick={() => onBriefing(item)}
        >
          {/telefon/i.test(item.topic ?? '') ? t('meetingBriefing.btnPre') : t('calendar.briefing')}
        </Button>
      )}
    </article>
  )
}

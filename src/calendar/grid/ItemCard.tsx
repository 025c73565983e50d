import { Briefcase, UserRound, UsersRound } from 'lucide-react'
import type { CSSProperties } from 'react'
import { translateMask } from '@/core/leads/maskLead'
import { noteOf } from '@/core/time/dayItems'
import { meetingTypeLabel } from '@/core/leads/leadVocabulary'
import type { CalendarItem } from '@/core/records/calendar'
import type { Translate } from '@/core/texts/text'
import { timeSpanMinutes } from '@/core/time/timeOfDay'
import { classes } from '@/ui/classes'
import { itemKind } from './calendarItem'
import { movable, movableLook } from './movable'

interface Props {
  item: CalendarItem
  color: string
  colleague?: string
  /** The description ends after two lines. */
  isCut: boolean
  /** From the column: a week may hold hundreds of cards, and each would listen for the language. */
  t: Translate
  onOpen: (item: CalendarItem) => void
  onBriefing: (item: CalendarItem) => void
}

const kinds = {
  business: { Icon: Briefcase, nameKey: 'sek.CalendarView.sluzbowe' },
  own: { Icon: UserRound, nameKey: 'calendar.task' },
  meeting: { Icon: UsersRound, nameKey: null },
}

/** Not the kit's Button: with its state, its inner box and its layer it is the dearest part of a crowded week. */
const briefingLook = classes(
  'mt-1.5 block max-w-full truncate rounded-md border border-line-strong bg-raised px-2 font-medium text-text touch:h-10 touch:text-sm not-touch:h-6',
  // Beside the entry's lines where they leave it room.
  '@xs:col-start-2 @xs:row-[1/-1] @xs:mt-0 @xs:mr-6 @xs:self-center',
  'hover:bg-fill active:bg-fill-strong dark:hover:bg-fill-strong',
)

const besideBriefing = '@xs:grid @xs:grid-cols-[minmax(0,1fr)_auto] @xs:grid-rows-[auto_auto_auto] @xs:gap-x-3'

export function ItemCard({ item, color, colleague, isCut, t, onOpen, onBriefing }: Props) {
  const { time = '', endTime = '', completed } = item
  const kind = itemKind(item)
  const { Icon, nameKey } = kinds[kind]
  const hasBriefing = kind === 'meeting' && !completed && !item._rodoBusy
  const struck = completed && 'line-through decoration-faint'

  return (
    <article
      {...movable(item, () => onOpen(item))}
      style={{ '--edge': completed ? 'var(--color-line-strong)' : color } as CSSProperties}
      className={classes(
        'flex-none rounded-md pt-1.5 pr-2 pb-2 pl-2.75 text-xs/4 text-muted [contain-intrinsic-size:auto_6rem] [content-visibility:auto]',
        'shadow-[inset_3px_0_var(--edge)] inset-ring inset-ring-line data-item:hover:inset-ring-line-field',
        !completed && (kind === 'business' ? 'bg-info-soft' : 'bg-surface'),
        movableLook,
      )}
    >
      {/* Not the entry itself: WebKit would leave it blank once it changes its `display`. */}
      <div className={hasBriefing ? besideBriefing : undefined}>
        <div className="num flex items-center justify-between gap-1 @xs:col-span-full @xs:row-start-1">
          <span>{timeSpanMinutes(time, endTime) ? `${time} → ${endTime}` : time}</span>
          <Icon size={14} />
        </div>
        <strong
          className={classes(
            'block truncate text-sm/4.5',
            struck || 'text-text',
            completed ? 'font-medium' : 'font-semibold',
          )}
        >
          {nameKey ? t(nameKey) : translateMask(item.leadName)}
        </strong>
        {colleague && <p className="truncate font-medium text-soft">{colleague}</p>}
        <p className={classes('wrap-anywhere', isCut ? 'line-clamp-2' : 'whitespace-pre-line', struck)}>
          {noteOf(item) || meetingTypeLabel(item.topic, t) || t('calendar.noDesc')}
        </p>
        {hasBriefing && (
          <button
            type="button"
            className={briefingLook}
            title={t('meetingBriefing.labelMeeting')}
            onClick={() => onBriefing(item)}
          >
            {/telefon/i.test(item.topic ?? '') ? t('meetingBriefing.btnPre') : t('calendar.briefing')}
          </button>
        )}
      </div>
    </article>
  )
}

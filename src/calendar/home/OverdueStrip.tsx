/*
 * Shows overdue calendar items as a strip of cards under a heading with their number. The items
 * are taken as given: whether something is overdue is decided by the caller. For each item the
 * strip asks `actionsFor` for the handlers and `ownerOf` for the owner's name, and passes both to
 * a card, which binds them to its buttons and to a press on the card itself.
 */
import { Trash2, TriangleAlert } from 'lucide-react'
import { translateMask } from '@/core/leads/maskLead'
import { withColon } from '@/core/texts/text'
import { type ActionsFor, type DayItemActions, dayItemKey, quotedNoteOf } from '@/core/time/dayItems'
import type { CalendarItem } from '@/core/records/calendar'
import { classes } from '@/ui/classes'
import { Count } from '@/ui/Count'
import { IconButton } from '@/ui/IconButton'
import { InPortions } from '@/ui/InPortions'
import { pressableRow } from '@/ui/pressableRow'
import { scrollStrip } from '@/ui/scrollStrip'
import { useText } from '@/ui/useText'
import { EndingButtons } from '../day/EndingButtons'
import { OwnerName } from '../day/OwnerName'

interface Props {
  items: readonly CalendarItem[]
  actionsFor: ActionsFor
  /**
   * With `undefined`, or an empty name, the card leaves out the line about the owner.
   */
  ownerOf: (item: CalendarItem) => string | undefined
}

export function OverdueStrip({ items, actionsFor, ownerOf }: Props) {
  const { t } = useText('dashboard')
  // Without items the whole section goes, heading included, so no empty alert stays on the
  // dashboard.
  if (items.length === 0) return null

  return (
    <section aria-label={t('overdueAlert')} className="rounded-lg bg-danger-soft pt-3">
      <h2 className="flex items-center gap-2 px-4 font-semibold text-danger-text narrow:px-3">
        <TriangleAlert className="flex-none" />
        <span className="narrow:flex-1">{t('overdueAlert')}</span>
        <Count value={items.length} tone="danger" max={9999} />
      </h2>
      <ul
        ref={scrollStrip}
        className="strip gap-2.5 px-4 pt-2.5 pb-3.5 pointer-fine:[scrollbar-width:thin] narrow:px-3 narrow:pb-3"
      >
        <InPortions items={items}>
          {(item) => <OverdueCard key={dayItemKey(item)} item={item} owner={ownerOf(item)} {...actionsFor(item)} />}
        </InPortions>
      </ul>
    </section>
  )
}

/**
 * The handlers arrive through the spread of `actionsFor(item)`. A card without `onOpen` is still
 * drawn, but does not get the pointer cursor.
 */
interface CardProps extends DayItemActions {
  item: CalendarItem
  owner?: string
}

function OverdueCard({ item, owner, onOpen, onDone, onRetry, onDelete }: CardProps) {
  const { t } = useText()
  // May be empty: the card then shows a fixed text in its place.
  const note = quotedNoteOf(item)
  // Worked out once, because it is both the accessible name of the row and its heading.
  const name = translateMask(item.leadName)

  return (
    <li
      {...pressableRow(onOpen)}
      aria-label={name}
      className={classes('w-71 flex-none rounded-lg bg-surface px-3 py-2.5', onOpen && 'cursor-pointer')}
    >
      <p className="caption flex gap-2">
        <span className="num flex-none">
          {withColon(t('dashboard.overdueFrom'))} {item.date}
        </span>
        {owner && (
          <OwnerName email={item.user}>
            {withColon(t('dashboard.overdueAgent'))} {owner}
          </OwnerName>
        )}
      </p>
      <h3 className="truncate font-semibold">{name}</h3>
      <p className="caption truncate" title={note}>
        {note || t('dashboard.noNote')}
      </p>
      <EndingButtons onDone={onDone} onRetry={onRetry} className="mt-2">
        <IconButton size="sm" icon={Trash2} label={t('common.delete')} onClick={onDelete} className="ml-auto" />
      </EndingButtons>
    </li>
  )
}

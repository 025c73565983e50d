/*
 * Shows the work queue: a row of tiles with counts on top, and below it either the card of the
 * running walk or the list of the chosen view. The lists and the state of the walk both come from
 * the parent. A tile sets the view through `mode.show`, the start button begins the walk through
 * `mode.start`, and as soon as `mode.current` is set the card takes the place of the list. Nothing
 * is stored here.
 */
import { PhoneCall } from 'lucide-react'
import type { Absence } from '@/core/records/office'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { classes } from '@/ui/classes'
import { EmptyState } from '@/ui/EmptyState'
import { StatGroup } from '@/ui/StatGroup'
import { StatTile } from '@/ui/StatTile'
import type { Tone } from '@/ui/tones'
import { useText } from '@/ui/useText'
import { WindowedList } from '@/ui/WindowedList'
import type { DayCallStats } from '../callStats'
import type { AppointmentItem, SecretariatQueueItem } from '../workQueue'
import { CallCard } from './CallCard'
import type { QueueHandlers } from './QueueActions'
import { callableViews, type QueueLists, type QueueView } from './queueLists'
import { QueueRow } from './QueueRow'
import type { CallMode } from './useCallMode'

interface Props {
  lists: QueueLists
  mode: CallMode
  calls: DayCallStats
  /**
   * Asked by the adviser's address, for the rows as well as for the card, so he has the same
   * colour in both.
   */
  toneOf: (bossEmail: string) => Tone
  absences: readonly Absence[]
  on: QueueHandlers
  onConfirm: (item: AppointmentItem) => Promise<boolean>
}

/**
 * In the order of display. `label` and `title` are full text keys; `title` is a longer heading for
 * the card below and falls back to `label`. A view without an entry here could not be chosen by a
 * tile.
 */
const tiles: readonly { view: QueueView; label: string; title?: string; tone: Tone }[] = [
  { view: 'toCall', label: 'secretariat.tileToCall', tone: 'accent' },
  { view: 'renewals', label: 'secretariat.tileRenewals', title: 'secretariat.tileRenewalsLong', tone: 'warning' },
  { view: 'newLeads', label: 'secretariat.tileNewLeads', title: 'secretariat.tileNewLeadsLong', tone: 'accent' },
  { view: 'today', label: 'secretariat.tileToday', tone: 'success' },
  { view: 'tomorrow', label: 'secretariat.tileTomorrow', tone: 'info' },
  { view: 'overdue', label: 'secretariat.tileOverdue', tone: 'danger' },
  { view: 'done', label: 'secretariat.tileDone', tone: 'neutral' },
]

/** What waits for a call, for all served advisers at once. */
export function WorkSection({ lists, mode, calls, toneOf, absences, on, onConfirm }: Props) {
  const { t } = useText()
  const { view, callList, current } = mode
  // Each view has its tile, so the fallback only satisfies the type of `find`.
  const shown = tiles.find((tile) => tile.view === view) ?? tiles[0]
  // Views that are missing here use the general wording, which in practice means 'toCall', as the
  // start button appears only for `callableViews`.
  const startKeys: Partial<Record<QueueView, string>> = {
    renewals: t('secretariat.startCallingRenewals'),
    newLeads: t('secretariat.startCallingNew'),
  }

  // `current` is checked before `view`, so pressing another tile during a walk marks that tile but
  // leaves the card in place. The key on the card makes React build it anew for each item, so
  // nothing inside is carried over from one client to the next. The start button needs a callable
  // view and a `callList` that is not empty, and it shows the length of that same list.
  return (
    <div className="flex flex-col gap-3">
      <StatGroup className={classes('@md/area:[&>div>*]:basis-28!', current && 'narrow:hidden')}>
        {tiles.map((tile) => {
          // 'done' is no key of `lists`: its number is that of the calls made. With a count of 0 a
          // tile loses its colour.
          const count = tile.view === 'done' ? calls.total : lists[tile.view].length
          return (
            <StatTile
              key={tile.view}
              label={t(tile.label)}
              value={count}
              tone={count > 0 ? tile.tone : 'neutral'}
              pressed={tile.view === view}
              onClick={() => mode.show(tile.view)}
            />
          )
        })}
      </StatGroup>
      {current ? (
        <CallCard
          key={current.id}
          item={current}
          tone={toneOf(current.bossEmail)}
          mode={mode}
          absences={absences}
          on={on}
          onConfirm={onConfirm}
        />
      ) : (
        <Card
          flush
          title={t(shown.title ?? shown.label)}
          actions={
            callableViews.includes(view) &&
            callList.length > 0 && (
              <Button variant="primary" icon={PhoneCall} onClick={mode.start}>
                {startKeys[view] ?? t('secretariat.startCalling')} ({callList.length})
              </Button>
            )
          }
        >
          {view === 'done' ? <TodaysCalls {...calls} /> : <QueueList items={lists[view]} toneOf={toneOf} on={on} />}
        </Card>
      )}
    </div>
  )
}

/**
 * The row height of 72 is handed to the windowed list apart from the styles of `QueueRow`, so
 * whoever changes the height of a row should look at this number too.
 */
function QueueList({ items, toneOf, on }: Pick<Props, 'toneOf' | 'on'> & { items: readonly SecretariatQueueItem[] }) {
  const { t } = useText('secretariat')
  if (items.length === 0) return <EmptyState icon={PhoneCall} title={t('empty')} />
  return (
    <WindowedList items={items} itemKey={({ id }) => id} rowHeight={72}>
      {(item) => <QueueRow item={item} tone={toneOf(item.bossEmail)} on={on} />}
    </WindowedList>
  )
}

/**
 * Shows figures instead of rows, since 'done' has no list behind it. `total` is the same number as
 * on its tile.
 */
function TodaysCalls({ total, answered, noAnswer }: Props['calls']) {
  const { t } = useText('secretariat')
  return (
    <div className="grid grid-cols-3 gap-3 px-4 pb-4">
      <StatTile label={t('calls')} value={total} />
      <StatTile label={t('answered')} value={answered} tone="success" />
      <StatTile label={t('notAnswered')} value={noAnswer} />
    </div>
  )
}

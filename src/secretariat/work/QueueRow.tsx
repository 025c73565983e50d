/*
 * Draws one item of the queue as a row: a box with its time, the name with a detail and badges,
 * and the buttons. The texts come from `itemTexts`, and clicks go out through `on`. `ItemBadges`
 * is shared with the call card, so a change to it shows in both places.
 */
import { formatPhone } from '@/core/contact/phoneNumbers'
import { Phone } from 'lucide-react'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { classes } from '@/ui/classes'
import { ListRow } from '@/ui/ListRow'
import { softTones, type Tone } from '@/ui/tones'
import { useText } from '@/ui/useText'
import type { SecretariatQueueItem } from '../workQueue'
import { itemDetail, itemName, itemTime } from './itemTexts'
import { QueueActions, type QueueHandlers } from './QueueActions'

interface Props {
  item: SecretariatQueueItem
  tone: Tone
  on: QueueHandlers
}

/**
 * Two tones meet here and mean different things: `tone` is given from outside and colours the
 * adviser's badge, while `time.tone` comes from the item and colours the box, for example red for
 * a renewal past its end.
 */
export function QueueRow({ item, tone, on }: Props) {
  const { t } = useText()
  const time = itemTime(item, t)
  // Also names the group of buttons for screen readers. The buttons read the same in every row, so
  // without it one could not tell whose they are.
  const name = itemName(item, t)

  return (
    <ListRow className="flex-wrap">
      <div
        className={classes(
          'flex w-14 flex-none flex-col items-center rounded-md py-1 leading-tight',
          softTones[time.tone],
        )}
      >
        <span className="num text-sm font-semibold">{time.main}</span>
        <span className="text-2xs">{time.below}</span>
      </div>
      <div className="min-w-0 flex-1 basis-40">
        <p className="truncate font-medium">{name}</p>
        <p className="caption truncate">{itemDetail(item, t)}</p>
        <ItemBadges item={item} tone={tone} />
      </div>
      <div role="group" aria-label={name} className="flex items-center gap-1.5 narrow:contents">
        {item.leadPhone && (
          <Button compact size="sm" icon={Phone} onClick={() => on.onCall(item)}>
            {t('secretariat.call')}
            <span className="num font-normal text-muted @max-4xl/area:hidden">{formatPhone(item.leadPhone)}</span>
          </Button>
        )}
        <div className="flex items-center gap-0.5 narrow:w-full">
          <QueueActions item={item} on={on} />
        </div>
      </div>
    </ListRow>
  )
}

/**
 * The adviser's badge is there for every kind of item, project and confirmation only for
 * appointments.
 */
export function ItemBadges({ item, tone }: Omit<Props, 'on'>) {
  const { t } = useText('secretariat')
  // Kept in a constant, the check still narrows the type of `item` below, which is what allows
  // reading `projectName` and `confirmed`.
  const isAppointment = item.kind === 'client' || item.kind === 'private'
  return (
    <div className="mt-1 flex flex-wrap gap-1">
      <Badge tone={tone}>{item.bossName}</Badge>
      {isAppointment && item.projectName && <Badge tone="outline">{item.projectName}</Badge>}
      {isAppointment && item.confirmed && <Badge tone="success">{t('confirmed')}</Badge>}
    </div>
  )
}

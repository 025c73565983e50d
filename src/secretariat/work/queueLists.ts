import { toLowerTrimmed } from '@/core/contact/emails'
import type { AppointmentItem, NewLeadItem, RenewalItem, SecretariatQueueItem } from '../workQueue'

export interface QueueLists {
  toCall: AppointmentItem[]
  today: AppointmentItem[]
  tomorrow: AppointmentItem[]
  overdue: AppointmentItem[]
  renewals: RenewalItem[]
  newLeads: NewLeadItem[]
}

export type QueueView = keyof QueueLists | 'done'

/** The lists that are made for calling one client after the other. */
export const callableViews: readonly QueueView[] = ['toCall', 'renewals', 'newLeads']

/** Of one adviser, or of all without one. */
export function listsOfBoss(lists: QueueLists, bossEmail: string | null): QueueLists {
  if (!bossEmail) return lists
  const address = toLowerTrimmed(bossEmail)
  const ofBoss = <Item extends SecretariatQueueItem>(items: Item[]) =>
    items.filter((item) => toLowerTrimmed(item.bossEmail) === address)
  return {
    toCall: ofBoss(lists.toCall),
    today: ofBoss(lists.today),
    tomorrow: ofBoss(lists.tomorrow),
    overdue: ofBoss(lists.overdue),
    renewals: ofBoss(lists.renewals),
    newLeads: ofBoss(lists.newLeads),
  }
}

/** A meeting with a client, which can be confirmed, moved and prepared for. */
export function isClientMeeting(item: SecretariatQueueItem): item is AppointmentItem {
  return item.kind === 'client'
}

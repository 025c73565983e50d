// Keeps what reports read of each client's history: a whole one grows with the years.
import { where } from '@/core/database/documents'
import { leadsCollection, recentHistoriesCollection } from '@/core/database/paths'
import { sameValue } from '@/core/database/storedValues'
import { toHistoryArray, whatOf } from '@/core/leads/leadHistory'
import type { HistoryEntry, LeadFields, RecentHistory } from '@/core/records/lead'
import { msPerDay } from '@/core/time/days'
import { zakresMiesiaca } from '@/core/time/periods'
import { onlyFields, recordsIn } from '../access/fields'
import { keysOfReaders } from '../access/leads/leadRoles'
import type { Follower } from '../database/contract'
import { forEachMatching } from './frame/forEachMatching'
import { job } from './frame/job'

const forEver = Number.MAX_SAFE_INTEGER

const copied = [...keysOfReaders, 'history'] as const

const mirror: Follower<LeadFields> = {
  collection: leadsCollection,
  copyFormat: 1,
  follow({ id, before, after }, tx) {
    if (before && after && copied.every((name) => sameValue(before[name], after[name]))) return
    const recent = after && recentHistoryOf(after, Date.now())
    if (recent) tx.set([recentHistoriesCollection, id], { ...onlyFields(after, keysOfReaders), ...recent })
    else tx.delete([recentHistoriesCollection, id])
  },
}

function recentHistoryOf(lead: LeadFields, now: number): RecentHistory | null {
  const entries = recordsIn(toHistoryArray(lead.history)).filter(({ deleted }) => !deleted)
  const hasMessages = entries.some(isMessage)
  // The call tracker lists messages of all time with the changes of status around them, and what was said in calls.
  const isTracked = (entry: HistoryEntry) =>
    (hasMessages && (entry.type === 'status' || isMessage(entry))) || 'ai_analiza' in entry
  const endOf = (entry: HistoryEntry) => (isTracked(entry) ? forEver : endOfReports(Date.parse(entry.date)))

  const history = entries.filter((entry) => endOf(entry) >= now)
  return history.length > 0 ? { history, neededUntil: Math.max(...history.map(endOf)) } : null
}

/** Looks for the word first: this reads the whole history at each entry that is added. */
function isMessage(entry: HistoryEntry): boolean {
  return (!!entry.what || /sms/i.test(entry.content)) && whatOf(entry).includes('sms')
}

/** Last month is compared with the one before. A day later it is over everywhere. What has no date counts as recent. */
function endOfReports(time: number): number {
  return zakresMiesiaca(time, 3).od + msPerDay || forEver
}

export default job({
  followers: [mirror],
  at: ['03:00'],
  async run({ documents, now }) {
    const isOver = where('neededUntil', '<', now.getTime())
    await forEachMatching(documents, [recentHistoriesCollection], isOver, ({ id }) =>
      documents.transaction(async (tx) => {
        const path = [recentHistoriesCollection, id]
        const copy = await tx.find<RecentHistory>(path)
        if (copy && copy.neededUntil < now.getTime()) tx.delete(path)
      }),
    )
  },
})

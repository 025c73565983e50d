import { useState } from 'react'
import type { CallEvent } from '@/core/records/lead'
import { nowIso } from '@/core/time/today'
import type { SecretariatQueueItem } from '../workQueue'
import { callableViews, listsOfBoss, type QueueLists, type QueueView } from './queueLists'

const nobody: ReadonlySet<string> = new Set()
const clientOf = ({ leadId, id }: SecretariatQueueItem) => leadId ?? id

export type CallMode = ReturnType<typeof useCallMode>

/**
 * Walks through a call list, one card after the other. The lists follow the live records; the card stays with its client
 * until she goes on or has noted how the call went. Whoever was called or passed over comes back once the walk has ended,
 * whatever else waits for him.
 */
export function useCallMode(all: QueueLists, bossEmail: string | null, calls: readonly CallEvent[]) {
  const [view, setView] = useState<QueueView>('toCall')
  const [called, setCalled] = useState<QueueView>('toCall')
  const [shown, setShown] = useState<{ item: SecretariatQueueItem; since: string } | null>(null)
  const [passed, setPassed] = useState(nobody)

  const listFrom = (lists: QueueLists): SecretariatQueueItem[] =>
    called === 'renewals' || called === 'newLeads' ? lists[called] : lists.toCall
  const callList = listFrom(listsOfBoss(all, bossEmail))
  const waiting = listFrom(all).find(({ id }) => id === shown?.item.id)

  function goOn(done: ReadonlySet<string>, since: string) {
    const item = callList.find((one) => !done.has(clientOf(one)))
    setShown(item ? { item, since } : null)
    setPassed(item ? done : nobody)
  }

  const result = calls.find(({ leadId, timestamp }) => shown?.item.leadId === leadId && timestamp > shown.since)
  if (shown && result) goOn(new Set(passed).add(clientOf(shown.item)), result.timestamp)

  return {
    view,
    callList,
    current: waiting ?? shown?.item ?? null,
    /** Confirmed or moved meanwhile, or his adviser has ended her access. */
    isGone: !!shown && !waiting,
    position: passed.size + 1,
    total: new Set([...passed, ...(shown ? [shown.item, ...callList] : []).map(clientOf)]).size,
    show(chosen: QueueView) {
      setView(chosen)
      if (!callableViews.includes(chosen)) return
      setCalled(chosen)
      setShown(null)
    },
    start: () => goOn(nobody, nowIso()),
    next() {
      if (shown) goOn(new Set(passed).add(clientOf(shown.item)), nowIso())
    },
    stop: () => setShown(null),
  }
}

import { useState } from 'react'
import type { SecretariatQueueItem } from '../workQueue'
import { callableViews, type QueueLists, type QueueView } from './queueLists'

const nobody: ReadonlySet<string> = new Set()

export type CallMode = ReturnType<typeof useCallMode>

/** Walks through a call list, one card after the other. What was passed over comes back once the walk has ended. */
export function useCallMode(lists: QueueLists) {
  const [view, setView] = useState<QueueView>('toCall')
  const [isOn, setOn] = useState(false)
  const [passed, setPassed] = useState(nobody)

  const callList: SecretariatQueueItem[] = view === 'renewals' || view === 'newLeads' ? lists[view] : lists.toCall
  const remaining = callList.filter(({ id }) => !passed.has(id))

  function stop() {
    setOn(false)
    setPassed(nobody)
  }
  // The list follows the live records, so it can run out without a press.
  if (isOn && remaining.length === 0) stop()

  const current = isOn ? (remaining.at(0) ?? null) : null

  return {
    view,
    callList,
    current,
    position: passed.size + 1,
    total: passed.size + remaining.length,
    show(chosen: QueueView) {
      setView(chosen)
      if (callableViews.includes(chosen)) setOn(false)
    },
    start() {
      setPassed(nobody)
      setOn(true)
    },
    next() {
      if (current) setPassed((all) => new Set(all).add(current.id))
    },
    stop,
  }
}

/*
 * Asks the server which other records go with a client, and gives the screen the answer, a loading
 * flag, a failure flag and a retry. With a saleId nothing is asked, and records stays null without
 * counting as loading.
 */
import { useEffect, useState } from 'react'
import type { OtherRecords } from '@/core/leads/otherRecords'
import { callFunction } from '@/platform/callFunction'
import { useLatest } from '@/ui/useLive'
import type { ClientToForget } from './forgetClient'

/** Null until they have come. Of a client who was sold, only what stayed with his seller is left. */
export function useOtherRecords({ id, saleId }: ClientToForget) {
  const latest = useLatest()
  const [records, setRecords] = useState<OtherRecords | null>(null)
  const [hasFailed, setHasFailed] = useState(false)
  const [round, setRound] = useState(0)

  useEffect(() => {
    if (!saleId) latest(readOtherRecords(id)).then(setRecords, () => setHasFailed(true))
  }, [latest, id, saleId, round])

  function retry() {
    setHasFailed(false)
    // The new round reruns the effect, whose other dependencies have not changed.
    setRound(round + 1)
  }
  return { records, hasFailed, isLoading: !saleId && !records && !hasFailed, retry }
}

export async function readOtherRecords(leadId: string): Promise<OtherRecords> {
  const { answer } = await callFunction<OtherRecords>('gdprOtherRecords', { leadId })
  const { cards, calls } = answer
  // An answer lacking either list is thrown, and so shows as hasFailed.
  if (!cards || !calls) throw new Error(answer.error)
  return { cards, calls }
}

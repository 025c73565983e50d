/*
 * Runs an asynchronous read for a component and ties each outcome to the request it answers, so a
 * result for an earlier key is not shown under a new one.
 */
import { useEffect, useState } from 'react'
import { useLatest } from '@/ui/useLive'
import { useNewest } from '@/ui/useNewest'

/** A report that is read once, again whenever `key` changes, and on demand. Without a key nothing is read. */
export function useReading<Report>(key: string | null, read: () => Promise<Report>) {
  const latest = useLatest()
  const newest = useNewest(read)
  const [round, setRound] = useState(0)
  // `readAgain` raises the round, so "0 k" becomes "1 k" and the effect runs though the key is the
  // same.
  const asked = key === null ? null : `${round} ${key}`
  const [outcome, setOutcome] = useState<{ asked: string; report?: Report; hasFailed?: boolean } | null>(null)

  useEffect(() => {
    if (asked === null) return
    latest(newest.current()).then(
      (report) => setOutcome({ asked, report }),
      (error: unknown) => {
        console.error('[Biuro]', error)
        setOutcome({ asked, hasFailed: true })
      },
    )
  }, [asked, latest, newest])

  // A new request hides the old report at once. With a null key nothing matches and `loading`
  // stays true.
  const current = outcome?.asked === asked ? outcome : null
  return {
    report: current?.report,
    hasFailed: current?.hasFailed ?? false,
    loading: !current,
    readAgain: () => setRound((old) => old + 1),
  }
}

import { useEffect, useState } from 'react'
import type { DetailLevel, FeedState, PushState } from '@/core/records/calendarSharing'
import { errorMessage } from '@/core/texts/userError'
import { useBusy } from '@/ui/useBusy'
import { askFeed, askPush, isPushActive } from './calendarSync'

const syncedShownMs = 2500

export type CalendarSync = ReturnType<typeof useCalendarSync>

/** What the server says of the feed and the push, and the changes that the person asks for, one at a time. */
export function useCalendarSync(jezyk: string) {
  const [feed, setFeed] = useState<FeedState | null>(null)
  const [push, setPush] = useState<PushState | null>(null)
  const [szczegoly, setLevel] = useState<DetailLevel>('skrot')
  const [isLoading, setLoading] = useState(true)
  const [hasFailed, setFailed] = useState(false)
  const [isJustSynced, setJustSynced] = useState(false)
  const [busy, run] = useBusy()

  useEffect(() => {
    let isWanted = true
    void Promise.all([askFeed('stan').catch(() => null), askPush('stan').catch(() => null)]).then(
      ([ofFeed, ofPush]) => {
        if (!isWanted) return
        setFeed(ofFeed)
        setPush(ofPush)
        setLevel(widestLevel(ofFeed, ofPush))
        setFailed(!ofFeed)
        setLoading(false)
        // The feed speaks the language in which the window was opened last.
        if (ofFeed?.link) askFeed('ustaw', { jezyk }).catch(logFailure)
      },
    )
    return () => void (isWanted = false)
  }, [jezyk])

  function attempt(action: () => Promise<void>) {
    setFailed(false)
    return run(action).catch((error: unknown) => {
      logFailure(error)
      setFailed(true)
    })
  }

  const settings = () => ({ szczegoly, jezyk })

  return {
    feed,
    push,
    szczegoly,
    isLoading,
    hasFailed,
    isJustSynced,
    busy,
    createLink: () => attempt(() => askFeed('utworz', settings()).then(setFeed)),
    revokeLink: () => attempt(() => askFeed('uniewaznij').then(() => setFeed({}))),
    connect: () => attempt(() => askPush('start', settings()).then(({ adres = '' }) => location.assign(adres))),
    disconnect: () => attempt(() => askPush('rozlacz').then(() => setPush({ skonfigurowane: true }))),
    syncNow: () =>
      attempt(async () => {
        // A failure may have changed the status too.
        await askPush('synchronizuj').finally(() => askPush('stan').then(setPush))
        setJustSynced(true)
        setTimeout(setJustSynced, syncedShownMs, false)
      }),
    chooseLevel: (level: DetailLevel) =>
      attempt(async () => {
        if (feed?.link) await askFeed('ustaw', { szczegoly: level })
        if (isPushActive(push)) await askPush('ustaw', { szczegoly: level })
        setLevel(level)
      }),
  }
}

/** Should the two differ, the window must not promise that less goes out than does. */
function widestLevel(feed: FeedState | null, push: PushState | null): DetailLevel {
  return feed?.szczegoly === 'pelne' || (isPushActive(push) && push?.szczegoly === 'pelne') ? 'pelne' : 'skrot'
}

function logFailure(error: unknown): void {
  console.warn('[calendarSync]', errorMessage(error))
}

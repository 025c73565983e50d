import { useEffect, useEffectEvent } from 'react'
import type { ViewId } from '@/core/views'
import { lazyParts } from '@/ui/lazyPart'
import type { Root } from '../root'
import { type Binder, cardBinders, settingsBinders, viewTable, windowBinders } from './binderTables'

const pauseMs = 50

/** Large, and used by few: whoever never opens them never fetches them. */
const fetchedWhenOpened: readonly string[] = ['trener_ai', 'diagram_editor'] satisfies ViewId[]

function idle(): Promise<unknown> {
  return new Promise((resolve) =>
    typeof requestIdleCallback === 'function' ? requestIdleCallback(resolve) : setTimeout(resolve, pauseMs),
  )
}

/** Fetches what the person may open in quiet moments, so that each opens at once, also without a connection. */
export function usePrefetch(isWanted: boolean, root: Root): void {
  const isOpenToHim = useEffectEvent((binder: Binder) => binder.when({ root }))

  useEffect(() => {
    let isStopped = !isWanted
    async function fetchAll() {
      const guarded = [...viewTable.values(), ...settingsBinders].filter(
        (binder) => !fetchedWhenOpened.includes(binder.name) && isOpenToHim(binder),
      )
      await fetchEach([...guarded, ...windowBinders, ...cardBinders].map(({ file }) => file.load))
      await fetchEach([...lazyParts])
    }
    async function fetchEach(loads: readonly (() => Promise<unknown>)[]) {
      for (const load of loads) {
        await idle()
        if (isStopped) return
        // Whoever opens it later is told of a failure.
        await load().catch(() => {})
      }
    }
    void fetchAll()
    return () => {
      isStopped = true
    }
  }, [isWanted])
}

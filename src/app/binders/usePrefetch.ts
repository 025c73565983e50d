import { useEffect } from 'react'
import { cardBinders, settingsBinders, viewTable, windowBinders } from './binderTables'

const pauseMs = 50

function idle(): Promise<unknown> {
  return new Promise((resolve) =>
    typeof requestIdleCallback === 'function' ? requestIdleCallback(resolve) : setTimeout(resolve, pauseMs),
  )
}

/** Fetches every view, window and piece of a view in quiet moments, so that each opens at once, also without a connection. */
export function usePrefetch(isWanted: boolean): void {
  useEffect(() => {
    let isStopped = !isWanted
    async function fetchAll() {
      for (const { file } of [...viewTable.values(), ...windowBinders, ...cardBinders, ...settingsBinders]) {
        await idle()
        if (isStopped) return
        // Whoever opens it later is told of a failure.
        await file.load().catch(() => {})
      }
    }
    void fetchAll()
    return () => {
      isStopped = true
    }
  }, [isWanted])
}

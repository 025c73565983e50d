import { performance } from 'node:perf_hooks'
import { setTimeout as sleep } from 'node:timers/promises'

const longestTurnMs = 10

/**
 * Asked after each piece of long work: now and then it waits for as long as the thread was busy, so that others go on.
 * While the work itself waits, for the database, they do so anyway.
 */
export function takeTurns(): () => Promise<void> | undefined {
  let since = performance.eventLoopUtilization()
  async function wait(tookMs: number) {
    await sleep(tookMs)
    since = performance.eventLoopUtilization()
  }
  return () => {
    const tookMs = performance.eventLoopUtilization(since).active
    return tookMs > longestTurnMs ? wait(tookMs) : undefined
  }
}

import { performance } from 'node:perf_hooks'
import { setTimeout as sleep } from 'node:timers/promises'

const longestTurnMs = 10
/** How busy the thread is when only its own timers run. */
const idleUtilization = 0.1

/**
 * Asked after each piece of long work: now and then it waits, so that others go on, for as long as the thread was busy
 * or until nobody else wants it. While the work itself waits, for the database, they go on anyway.
 */
export function takeTurns(): () => Promise<void> | undefined {
  let beganAt = performance.now()
  let before = performance.eventLoopUtilization()
  async function wait(tookMs: number) {
    const until = performance.now() + tookMs
    do {
      before = performance.eventLoopUtilization()
      await sleep(tookMs / 4)
    } while (performance.now() < until && performance.eventLoopUtilization(before).utilization > idleUtilization)
    before = performance.eventLoopUtilization()
    beganAt = performance.now()
  }
  return () => {
    if (performance.now() - beganAt <= longestTurnMs) return undefined
    const tookMs = performance.eventLoopUtilization(before).active
    return tookMs > longestTurnMs ? wait(tookMs) : undefined
  }
}

import { setTimeout as sleep } from 'node:timers/promises'

const longestTurnMs = 10

/** Asked after each piece of long work: now and then it waits for as long as the work has taken, so that others go on. */
export function takeTurns(): () => Promise<void> | undefined {
  let since = performance.now()
  async function wait(tookMs: number) {
    await sleep(tookMs)
    since = performance.now()
  }
  return () => {
    const tookMs = performance.now() - since
    return tookMs > longestTurnMs ? wait(tookMs) : undefined
  }
}

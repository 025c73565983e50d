import { limitedSignal } from './limitedSignal'

/** Missing in old browsers, and over plain HTTP: pages then know nothing of each other. */
export const locks = (globalThis.navigator as Navigator | undefined)?.locks as LockManager | undefined

/**
 * Work of one name runs on one page of this device at a time. One that the browser has put to sleep in the middle of it, or
 * that waits for an answer, holds nobody up for ever.
 */
export async function afterOtherPages(name: string, patienceMs: number, work: () => Promise<void>): Promise<void> {
  if (!locks) return work()
  let hasBegun = false
  const workInTurn = () => {
    hasBegun = true
    return work()
  }
  await locks.request(name, { signal: limitedSignal(patienceMs) }, workInTurn).catch(console.warn)
  if (!hasBegun) await work()
}

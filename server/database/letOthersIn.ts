import { setTimeout as sleep } from 'node:timers/promises'

const shortBytes = 100_000
const bytesPerMs = 50_000

/**
 * Everything runs on one thread. Work on much data is done in pieces, and after each the others get as long as it may
 * have taken.
 */
export async function letOthersIn(bytes: number): Promise<void> {
  if (bytes > shortBytes) await sleep(bytes / bytesPerMs)
}

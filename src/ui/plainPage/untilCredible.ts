import { quickestFormMs } from '@/core/limits/quickestForm'

/**
 * The browser may have filled in everything at one touch, and the server takes such haste for a program's. `startedAt`
 * is by `performance.now`.
 */
export async function untilCredible(startedAt: number): Promise<void> {
  const leftMs = quickestFormMs + 50 - (performance.now() - startedAt)
  if (leftMs > 0) await new Promise((resolve) => setTimeout(resolve, leftMs))
}

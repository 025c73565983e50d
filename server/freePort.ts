import { once } from 'node:events'
import { createServer } from 'node:net'
import { errorCode } from '@/core/texts/userError'

/**
 * Below the numbers that systems give to outgoing connections: of those, one found free could be gone again before its
 * server listens, or while it restarts. And above all that browsers refuse to open.
 */
const firstOffered = 11_000
const offered = 20_000

/** Gives `wanted` if it is free, or with 0 any free port; fails with the system's error code otherwise. */
export async function freePort(wanted = 0, host = '127.0.0.1'): Promise<number> {
  const port = wanted || firstOffered + Math.floor(Math.random() * offered)
  const probe = createServer().listen(port, host)
  try {
    await once(probe, 'listening')
  } catch (error) {
    if (wanted || errorCode(error) !== 'EADDRINUSE') throw error
    return freePort(0, host)
  }
  await once(probe.close(), 'close')
  return port
}

import { once } from 'node:events'
import { type AddressInfo, createServer } from 'node:net'

/** Gives `wanted` if it is free, or with 0 any free port; fails with the system's error code otherwise. */
export async function freePort(wanted = 0, host = '127.0.0.1'): Promise<number> {
  const probe = createServer().listen(wanted, host)
  await once(probe, 'listening')
  const { port } = probe.address() as AddressInfo
  await once(probe.close(), 'close')
  return port
}

import { mkdirSync, mkdtempSync, rmSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { build, type InlineConfig } from 'vite'
import { nodeBundle } from '../../scripts/build.js'

/** The server's threads need built code, inside the project, where it finds its packages. */
export default async function buildWorker(): Promise<() => void> {
  if (process.env.TEST_WORKER) return () => {}
  mkdirSync('dist', { recursive: true })
  const folder = mkdtempSync(resolve('dist/worker-'))
  await build(nodeBundle({ worker: 'server/apart/worker.ts' }, folder) as InlineConfig)
  process.env.TEST_WORKER = join(folder, 'worker.js')
  return () => rmSync(folder, { recursive: true, force: true })
}

import { chmodSync, existsSync, mkdtempSync, realpathSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'

export function scratchFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'kelvo-'))
  chmodSync(folder, 0o755)
  return folder
}

/** Also removes the database of a data folder that only links to it. */
export function removeDataFolder(folder: string): void {
  const database = join(folder, 'postgres')
  if (existsSync(database)) rmSync(realpathSync(database), { recursive: true, force: true })
  rmSync(folder, { recursive: true, force: true })
}

import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { expect, test } from 'vitest'
import { readSettings } from '../../settings'
import { emptyDatabase } from '../../testing/emptyDatabase'
import { scratchFolder } from '../../testing/scratchFolder'
import { openPostgres } from './openPostgres'

test.runIf(process.getuid?.() === 0)(
  "of a folder that is root's since a restore it says whose it must be",
  async () => {
    const settings = readSettings({ DATA_DIR: scratchFolder() })
    writeFileSync(join(settings.DATA_DIR, 'database.secret'), 'x', { mode: 0o600 })
    process.seteuid?.('nobody')
    try {
      await expect(openPostgres(settings, () => {})).rejects.toThrow(`chown -R nobody: '${settings.DATA_DIR}'`)
    } finally {
      process.seteuid?.(0)
    }
  },
)

// An error event that nobody hears ends the server, and fails this run.
test('a connection that breaks while it is lent out fails only its borrower', async () => {
  const { pool, drop } = await emptyDatabase()
  const client = await pool.connect()
  const ended = new Promise((resolve) => client.once('end', resolve))
  await expect(client.query('select pg_terminate_backend(pg_backend_pid())')).rejects.toThrow('terminating')
  await ended
  client.release(true)

  expect((await pool.query('select 1')).rowCount).toBe(1)
  await drop()
})

import { expect, test } from 'vitest'
import { emptyDatabase } from '../../testing/emptyDatabase'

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

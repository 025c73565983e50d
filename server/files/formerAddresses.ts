// Records name a stored file by its whole address, so those that this installation had before it moved stay known.
import type { Pool } from 'pg'
import { isLocalAddress } from '@/core/texts/links'
import { changeSchema } from '../database/schema'

/** A database that has noted none yet finds them in its records: whatever names a file that lies here. */
const noteThoseInRecords = `
  create table public_addresses as
  select distinct link[1] as address
  from documents, regexp_matches(data, '(https?://[^"\\s\\\\]+?)/files/([\\w-]{32})/', 'g') link
  where data like '%/files/%' and link[2] in (select key from stored_files)`

/** Notes today's address, and gives the earlier ones. */
export async function formerAddresses(pool: Pool, present: string): Promise<string[]> {
  await changeSchema(pool, async (client) => {
    const { rows } = await client.query(`select to_regclass('public_addresses') is null as "isNew"`)
    if (rows[0].isNew) await client.query(noteThoseInRecords)
  })
  const { rows } = await pool.query<{ address: string }>('select address from public_addresses')
  // Somebody may have typed "http://…/files/…", which names no place.
  const known = rows.map(({ address }) => address).filter((address) => URL.canParse(address))
  if (!known.includes(present) && !isLocalAddress(present))
    await pool.query('insert into public_addresses values ($1)', [present])
  return known.filter((address) => address !== present && !isLocalAddress(address))
}

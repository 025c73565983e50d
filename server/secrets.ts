import { randomBytes } from 'node:crypto'
import { existsSync, lchownSync, mkdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Pool, PoolClient } from 'pg'
import { changeSchema } from './database/schema'
import type { Settings } from './settings'
import { signatureOf } from './signedLinks'
import { StartError } from './startError'

const randomSecret = () => randomBytes(32).toString('hex')

/** A random secret in the data folder, made at first use and readable by the owner only. */
export function secretInDataDir(dataDir: string, name: string): string {
  const file = join(dataDir, `${name}.secret`)
  mkdirSync(dataDir, { recursive: true })
  if (!existsSync(file)) writeFileSync(file, randomSecret(), { mode: 0o600, flag: 'wx' })
  // Root may only have given a command, or put a backup back: the server reads it as the user whose folder this is.
  if (process.getuid?.() === 0) lchownSync(file, statSync(dataDir).uid, statSync(dataDir).gid)
  return readFileSync(file, 'utf8').trim()
}

/**
 * What signs and encrypts for the accounts. Servers that share a database must share it: they take the setting,
 * or without it one that lies in that database. With another, nobody's second factor would be right.
 */
export async function accountsSecret(settings: Settings, pool: Pool): Promise<string> {
  let secret = settings.ACCOUNTS_SECRET
  await changeSchema(pool, async (client) => {
    await client.query('create table if not exists secrets (name text primary key, value text not null)')
    const { rows } = await client.query<{ name: string; value: string }>('select name, value from secrets')
    const stored = Object.fromEntries(rows.map(({ name, value }) => [name, value]))
    const store = (name: string, value: string) =>
      client.query('insert into secrets values ($1, $2) on conflict (name) do update set value = $2', [name, value])

    if (!secret) {
      const isNew = !stored.mark && !(await hasAccounts(client))
      secret = settings.DATABASE_URL ? stored.accounts : storedInFolder(settings, isNew)
      if (!secret && isNew) await store('accounts', (secret = randomSecret()))
      if (!secret) throw new StartError(missingSetting)
      if (stored.mark && stored.mark !== markOf(secret)) throw new StartError(missingSetting + wayBack(settings))
    } else if (stored.mark && stored.mark !== markOf(secret)) {
      console.warn(
        'ACCOUNTS_SECRET has changed: second factors from before are not accepted. All servers need the same.',
      )
    }
    if (stored.mark !== markOf(secret)) await store('mark', markOf(secret))
  })
  return secret!
}

const missingSetting =
  'The accounts of this database need the ACCOUNTS_SECRET that they had before: second factors cannot be read without ' +
  'it. Set it as on the other servers, or to what accounts.secret held in the data folder from which they came. ' +
  'Only if it is lost for good, set a new one.'

/** For whoever has set one and takes it away again. */
function wayBack({ DATA_DIR, DATABASE_URL }: Settings): string {
  const place = DATABASE_URL
    ? `"select value from secrets where name = 'accounts'" gives`
    : `${join(DATA_DIR, 'accounts.secret')} holds`
  return ` To go back to the one that was generated at first, set it to what ${place}.`
}

/** Tells whether it is the same secret, and nothing else of it. */
const markOf = (secret: string) => signatureOf(secret, 'mark', '')

function storedInFolder({ DATA_DIR }: Settings, isNew: boolean): string {
  const file = join(DATA_DIR, 'accounts.secret')
  if (isNew || existsSync(file)) return secretInDataDir(DATA_DIR, 'accounts')
  throw new StartError(
    `${file} is missing, and second factors cannot be read without it: put it back from the backup. ` +
      'Only if it is lost for good, set ACCOUNTS_SECRET to a new one.',
  )
}

async function hasAccounts(client: PoolClient): Promise<boolean> {
  const { rows } = await client.query(`select to_regclass('account_users') is not null as has`)
  return rows[0].has
}

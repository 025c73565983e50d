import { randomBytes } from 'node:crypto'
import { existsSync, lchownSync, mkdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import type { Pool } from 'pg'
import { changeSchema } from './database/schema'
import type { Settings } from './settings'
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
 * or without it one that lies in that database.
 */
export async function accountsSecret(settings: Settings, pool: Pool): Promise<string> {
  if (settings.ACCOUNTS_SECRET) return settings.ACCOUNTS_SECRET
  if (!settings.DATABASE_URL) {
    const file = join(settings.DATA_DIR, 'accounts.secret')
    if (!existsSync(file) && (await hasAccounts(pool))) {
      throw new StartError(
        `${file} is missing, and second factors cannot be read without it: put it back from the backup. ` +
          'Only if it is lost for good, set ACCOUNTS_SECRET to a new one.',
      )
    }
    return secretInDataDir(settings.DATA_DIR, 'accounts')
  }

  await changeSchema(pool, 'create table if not exists secrets (name text primary key, value text not null)')
  await pool.query(`insert into secrets values ('accounts', $1) on conflict do nothing`, [randomSecret()])
  const { rows } = await pool.query(`select value from secrets where name = 'accounts'`)
  return rows[0].value
}

async function hasAccounts(pool: Pool): Promise<boolean> {
  const { rows } = await pool.query(`select to_regclass('account_users') is not null as has`)
  return rows[0].has
}

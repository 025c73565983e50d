/*
 * Runs accountsSecret against an empty database as a series of server starts, then checks whether
 * one more start is refused or gets the expected secret.
 */
import { expect, onTestFinished, test } from 'vitest'
import { accountsSecret } from './secrets'
import { readSettings } from './settings'
import { emptyDatabase } from './testing/emptyDatabase'

const own = 'k'.repeat(32)

test.each<[string, { earlier: (string | undefined)[]; hasAccounts?: boolean; given?: string; isRefused: boolean }]>([
  ['a second server finds the generated one', { earlier: [undefined], hasAccounts: true, isRefused: false }],
  ['a second server lacks the setting', { earlier: [own], isRefused: true }],
  ['the generated one has given way to the setting', { earlier: [undefined, own], isRefused: true }],
  ['accounts have come without it from a data folder', { earlier: [], hasAccounts: true, isRefused: true }],
  ['it was taken over from there', { earlier: [], hasAccounts: true, given: own, isRefused: false }],
])('%s', async (_, { earlier, hasAccounts, given, isRefused }) => {
  const { pool, url, drop } = await emptyDatabase()
  onTestFinished(drop)
  // Called with undefined, it starts a server without the setting.
  const start = (ACCOUNTS_SECRET?: string) => accountsSecret(readSettings({ DATABASE_URL: url, ACCOUNTS_SECRET }), pool)
  const secrets = []
  // One after another, since each start depends on what the last one stored: after [undefined,
  // own] the mark belongs to `own`, so the generated secret no longer matches it.
  for (const secret of earlier) secrets.push(await start(secret))
  // Only the table's existence is looked at, so one without columns will do.
  if (hasAccounts) await pool.query('create table account_users ()')

  if (isRefused) await expect(start(given)).rejects.toThrow('need the ACCOUNTS_SECRET that they had before')
  else expect(await start(given)).toBe(secrets.at(-1) ?? own)
})

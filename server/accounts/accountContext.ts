// The accounts library keeps logins, passwords, sessions and tickets. None of its own endpoints is served.
import { betterAuth, type BetterAuthOptions } from 'better-auth'
import { getMigrations } from 'better-auth/db/migration'
import type { Pool } from 'pg'
import type { Counters } from '../counters'
import type { Documents } from '../database/contract'
import { changeSchema } from '../database/schema'
import type { Log } from '../log'
import type { Providers } from '../providers/contract'
import type { Settings } from '../settings'

export interface AccountServices {
  pool: Pool
  settings: Settings
  secret: string
  /** With the server's own rights. */
  documents: Documents
  providers: Pick<Providers, 'email' | 'sms'>
  counters: Counters
  log: Log
}

type Library = Awaited<ReturnType<typeof betterAuth>['$context']>

export interface AccountContext extends AccountServices {
  library: Library['internalAdapter']
  passwords: Pick<Library['password'], 'hash' | 'verify'>
}

const ownTables = `
  create table if not exists account_second_factors (
    id text primary key,
    "userId" text not null references account_users on delete cascade,
    "displayName" text not null,
    "encryptedKey" text not null,
    "lastStep" bigint not null,
    "enrolledAt" timestamptz not null default now()
  );
  create index if not exists account_second_factors_user on account_second_factors ("userId");
  create table if not exists account_visits (
    "sessionId" text primary key,
    "visitorUid" text not null,
    "visitorEmail" text not null,
    "targetUid" text not null,
    "targetEmail" text not null,
    until timestamptz not null
  )`

export async function openAccountContext(services: AccountServices): Promise<AccountContext> {
  const options: BetterAuthOptions = {
    database: services.pool,
    secret: services.secret,
    baseURL: services.settings.PUBLIC_URL,
    telemetry: { enabled: false },
    // Its messages name addresses.
    logger: { disabled: true },
    user: { modelName: 'account_users' },
    account: { modelName: 'account_credentials' },
    session: {
      modelName: 'account_sessions',
      additionalFields: {
        confirmedAt: { type: 'date', required: true },
        // When a new password or second factor ended it.
        replacedAt: { type: 'date', required: false },
      },
    },
    // A ticket that has run out is kept for a while, so that its link can say so.
    verification: { modelName: 'account_tickets', disableCleanup: true },
  }
  await changeSchema(services.pool, async (client) => {
    await (await getMigrations(options)).runMigrations()
    await client.query(ownTables)
  })
  const { internalAdapter, password } = await betterAuth(options).$context
  return { ...services, library: internalAdapter, passwords: password }
}

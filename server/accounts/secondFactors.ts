import { randomUUID } from 'node:crypto'
import { symmetricDecrypt, symmetricEncrypt } from 'better-auth/crypto'
import type { TotpSecret } from '@/core/people/accountWords'
import { organizationPath, userPath } from '@/core/database/paths'
import type { Organization } from '@/core/records/organization'
import type { UserProfile } from '@/core/records/user'
import type { AccountContext } from './accountContext'
import { touchAccount } from './accountState'
import { authRefusal, demandWithinLimit } from './authRefusal'
import { endAllSessions } from './sessions'
import { failureWindowMs } from './signInLimit'
import { issueTicket, readTicket, spendTicket } from './tickets'
import { newTotpKey, stepOfCode, totpParameters } from './totp'

export async function secondFactorsOf(
  { pool }: AccountContext,
  uid: string,
): Promise<{ id: string; encryptedKey: string }[]> {
  return (await pool.query('select id, "encryptedKey" from account_second_factors where "userId" = $1', [uid])).rows
}

export async function startEnrolment(context: AccountContext, uid: string): Promise<TotpSecret> {
  const secretKey = newTotpKey()
  const encryptedKey = await symmetricEncrypt({ key: context.secret, data: secretKey })
  const { ticket, expiresAt } = await issueTicket(context, 'enrolment', { uid, encryptedKey })
  return { ticket, secretKey, ...totpParameters, enrollmentCompletionDeadline: expiresAt.toISOString() }
}

/** Needs no limit on tries: whoever holds the ticket was shown the key. */
export async function finishEnrolment(
  context: AccountContext,
  uid: string,
  { ticket, code, displayName }: { ticket: string; code: string; displayName: string },
): Promise<void> {
  const pending = await readTicket(context, 'enrolment', ticket)
  if (pending?.uid !== uid || pending.isExpired || !pending.encryptedKey) throw authRefusal('auth/code-expired')
  const step = await stepOf(context, pending.encryptedKey, code)
  if (step === null) throw authRefusal('auth/invalid-verification-code')
  if (!(await spendTicket(context, 'enrolment', ticket))) throw authRefusal('auth/code-expired')

  await context.pool.query('insert into account_second_factors values ($1, $2, $3, $4, $5)', [
    randomUUID(),
    uid,
    displayName,
    pending.encryptedKey,
    step,
  ])
  await touchAccount(context, uid)
}

export async function removeSecondFactor(context: AccountContext, uid: string, factorId: string): Promise<void> {
  const factors = await secondFactorsOf(context, uid)
  if (!factors.some(({ id }) => id === factorId)) throw authRefusal('auth/multi-factor-info-not-found')
  if (factors.length === 1 && (await officeRequiresFactor(context, uid)))
    throw authRefusal('auth/operation-not-allowed')
  await context.pool.query('delete from account_second_factors where id = $1', [factorId])
  await touchAccount(context, uid)
}

export async function removeSecondFactors(context: AccountContext, uid: string): Promise<void> {
  await context.pool.query('delete from account_second_factors where "userId" = $1', [uid])
  await endAllSessions(context, uid)
}

/** Tries are counted per account, whatever their origin: who gets this far knows the password. */
export async function proveSecondFactor(context: AccountContext, uid: string, code: string): Promise<void> {
  const { counters, settings } = context
  const tries = ['second-factor', uid]
  demandWithinLimit(await counters.take(tries, { limit: settings.LIMIT_CODE_TRIES, windowMs: failureWindowMs }))

  for (const { id, encryptedKey } of await secondFactorsOf(context, uid)) {
    const step = await stepOf(context, encryptedKey, code)
    if (step !== null && (await spendStep(context, id, step))) return counters.clear(tries)
  }
  throw authRefusal('auth/invalid-verification-code')
}

async function stepOf({ secret }: AccountContext, encryptedKey: string, code: string): Promise<number | null> {
  return stepOfCode(await symmetricDecrypt({ key: secret, data: encryptedKey }), code)
}

/** A code opens the account once: whoever saw it being typed is too late. */
async function spendStep({ pool }: AccountContext, factorId: string, step: number): Promise<boolean> {
  const spend = 'update account_second_factors set "lastStep" = $2 where id = $1 and "lastStep" < $2'
  return (await pool.query(spend, [factorId, step])).rowCount === 1
}

async function officeRequiresFactor({ documents }: AccountContext, uid: string): Promise<boolean> {
  const profile = await documents.find<UserProfile>(userPath(uid))
  const office = profile?.orgId ? await documents.find<Organization>(organizationPath(profile.orgId)) : null
  return office?.require2FA === true
}

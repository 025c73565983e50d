import type { Account } from '@/core/people/accountWords'
import { msPerDay } from '@/core/time/days'
import { userPath } from '@/core/database/paths'
import type { UserProfile } from '@/core/records/user'
import { joinDocumentSql } from '../database/joinDocumentSql'
import type { AccountContext } from './accountContext'
import { touchAccount } from './accountState'
import { authRefusal } from './authRefusal'
import { newToken, tokenHash } from './secretTokens'
import { type AccountState, accountStateCollection, accountStatePath, type Session } from './session'
import { endVisit } from './visits'

/** Counted from the last time the app was opened. The client's own weekly sign-in comes long before. */
const sessionLifeMs = 60 * msPerDay
/** How long a session that was ended may still read what the page needs to say so. */
const noticeMs = msPerDay
const recentMs = 5 * 60_000

const sessionQuery = {
  name: 'session-by-token',
  text: `
    select session.id, session."createdAt", session."confirmedAt", session."expiresAt",
      login.id as uid, login.email, login."emailVerified",
      exists (select from account_second_factors where "userId" = login.id) as "hasSecondFactor",
      visit."targetUid", visit."targetEmail", visit.until, state.data as state
    from account_sessions session
    join account_users login on login.id = session."userId"
    left join account_visits visit on visit."sessionId" = session.id
    ${joinDocumentSql('state', [accountStateCollection], 'login.id')}
    where session.token = $1 and session."replacedAt" is null`,
}

export async function checkToken({ pool }: AccountContext, token: string): Promise<Session | null> {
  const [row] = (await pool.query({ ...sessionQuery, values: [tokenHash(token)] })).rows
  if (!row) return null

  const now = Date.now()
  const { disabled = false, sessionsEndedAt = 0 }: Partial<AccountState> = JSON.parse(row.state ?? '{}')
  const wasSignedOut = row.createdAt.getTime() < sessionsEndedAt
  const expiresAt = Math.min(row.expiresAt.getTime(), wasSignedOut ? sessionsEndedAt + noticeMs : Infinity)
  if (expiresAt <= now) return null

  const until = row.until?.getTime() ?? 0
  return {
    id: row.id,
    uid: row.uid,
    email: row.email,
    emailVerified: row.emailVerified,
    hasSecondFactor: row.hasSecondFactor,
    signedInAt: row.confirmedAt.getTime(),
    expiresAt,
    isEnded: disabled || wasSignedOut,
    visit: until > now ? { uid: row.targetUid, email: row.targetEmail, until } : null,
  }
}

export async function openSession(context: AccountContext, uid: string): Promise<string> {
  await correctEnd(context, uid)
  const token = newToken()
  const now = new Date()
  const expiresAt = new Date(now.getTime() + sessionLifeMs)
  await context.library.createSession(
    uid,
    false,
    { token: tokenHash(token), createdAt: now, confirmedAt: now, expiresAt },
    true,
  )
  return token
}

/** A sign-out everywhere while the clock was ahead would end each new session too, until that time has come. */
async function correctEnd({ documents, pool }: AccountContext, uid: string): Promise<void> {
  const { sessionsEndedAt = 0 } = (await documents.find<AccountState>(accountStatePath(uid))) ?? {}
  const now = new Date()
  if (sessionsEndedAt <= now.getTime()) return
  await pool.query('delete from account_sessions where "userId" = $1', [uid])
  await documents.transaction(async (tx) => {
    const profile = await tx.find<UserProfile>(userPath(uid))
    tx.set(accountStatePath(uid), { sessionsEndedAt: now.getTime(), changedAt: now.getTime() }, { merge: true })
    if (profile?.sesjeUniewaznioneAt) tx.update(userPath(uid), { sesjeUniewaznioneAt: now.toISOString() })
  })
}

/** The account behind a token, as the client holds it. */
export async function describeAccount(context: AccountContext, token: string): Promise<Account> {
  const session = await checkToken(context, token)
  if (!session) throw authRefusal('auth/user-token-expired')
  const { uid, email, emailVerified, visit } = session
  const [login, credentials, factors] = await Promise.all([
    context.library.findUserById(uid),
    context.library.findAccounts(uid),
    context.pool.query(
      'select id, "displayName" from account_second_factors where "userId" = $1 order by "enrolledAt"',
      [uid],
    ),
  ])
  return {
    uid,
    email,
    emailVerified,
    displayName: login?.name ?? '',
    providers: credentials.map(({ password }) => (password ? 'password' : 'identity-provider')),
    secondFactors: factors.rows,
    signedInAt: new Date(session.signedInAt).toISOString(),
    visit,
    ...(context.settings.PITCH_MODE_ACCOUNTS.includes(email) && { isPresenter: true }),
  }
}

export function isRecentSignIn({ signedInAt }: Pick<Session, 'signedInAt'>, now = Date.now()): boolean {
  return now - signedInAt <= recentMs
}

/** Its holder has just proved again who he is. */
export async function confirmSession(context: AccountContext, session: Session): Promise<void> {
  await context.pool.query('update account_sessions set "confirmedAt" = $2 where id = $1', [session.id, new Date()])
  await touchAccount(context, session.uid)
}

/** At most one write a day. */
export async function prolongSession({ pool }: AccountContext, session: Session): Promise<void> {
  const expiresAt = Date.now() + sessionLifeMs
  if (session.isEnded || expiresAt - session.expiresAt < msPerDay) return
  await pool.query('update account_sessions set "expiresAt" = $2 where id = $1', [session.id, new Date(expiresAt)])
}

export async function endSession(context: AccountContext, session: Session): Promise<void> {
  await endVisit(context, session.id)
  await context.pool.query('delete from account_sessions where id = $1', [session.id])
  await touchAccount(context, session.uid)
}

/** Nor may a lost phone go on showing notifications, which name clients. It reports its token at the next sign-in. */
const silenced = { fcmToken: null, nativePushToken: null }

/**
 * After a new password or second factor. What is left of them tells their devices that the same person signs in again. The
 * phone on which that was done reports its token anew by itself.
 */
export async function replaceSessions(context: AccountContext, uid: string, but?: Session): Promise<void> {
  const { sessionsEndedAt = 0 } = (await context.documents.find<AccountState>(accountStatePath(uid))) ?? {}
  // From before a sign-out everywhere: one may be a lost phone's.
  await context.pool.query('delete from account_sessions where "userId" = $1 and "createdAt" < $2', [
    uid,
    new Date(sessionsEndedAt),
  ])
  await context.pool.query(
    'update account_sessions set "replacedAt" = $3 where "userId" = $1 and id <> $2 and "replacedAt" is null',
    [uid, but?.id ?? '', new Date()],
  )
  // First, or a lost phone that is still connected would report its token again.
  await touchAccount(context, uid)
  await context.documents.transaction(async (tx) => {
    if (await tx.find(userPath(uid))) tx.update(userPath(uid), silenced)
  })
}

export async function wasReplaced({ pool }: AccountContext, token: string): Promise<boolean> {
  const found = await pool.query('select from account_sessions where token = $1 and "replacedAt" is not null', [
    tokenHash(token),
  ])
  return found.rowCount === 1
}

/** The sessions are marked, not deleted: their pages must still get the profile that tells them. */
export async function endAllSessions({ documents, pool }: AccountContext, uid: string): Promise<void> {
  await pool.query('delete from account_sessions where "userId" = $1 and "replacedAt" is not null', [uid])
  await documents.transaction(async (tx) => {
    const profile = await tx.find(userPath(uid))
    const now = new Date()
    tx.set(accountStatePath(uid), { sessionsEndedAt: now.getTime(), changedAt: now.getTime() }, { merge: true })
    if (profile) tx.update(userPath(uid), { sesjeUniewaznioneAt: now.toISOString(), ...silenced })
  })
}

export async function removeSpentSessions({ pool }: AccountContext): Promise<void> {
  await pool.query('delete from account_sessions where "expiresAt" < now()')
}

// A super administrator's visit to another account. Every entry and every exit is logged for the visited person.
import { serverTime } from '@/core/database/documents'
import { supportAccessCollection, supportAccessLogCollection } from '@/core/database/paths'
import type { SupportAccessWindow } from '@/core/records/user'
import { isSupportAccessOpen } from '@/core/people/sessions'
import type { AccountContext } from './accountContext'
import { touchAccount } from './accountState'
import type { Session } from './session'

/**
 * For an EXIT too, `startedAt` holds the time of the event itself, so the length of a visit is the
 * gap between its two entries.
 */
function logVisit({ documents }: AccountContext, event: 'ENTER' | 'EXIT', targetUid: string, supporterEmail: string) {
  return documents.add([supportAccessLogCollection], { targetUid, supporterEmail, event, startedAt: serverTime() })
}

export async function startVisit(
  context: AccountContext,
  session: Session,
  visit: NonNullable<Session['visit']>,
): Promise<void> {
  // A visit that this session still has gets its own EXIT before the next ENTER.
  await endVisit(context, session.id)
  // Logged first: there must be no visit that the log does not show.
  await logVisit(context, 'ENTER', visit.uid, session.email)
  // The values go in by position, so their order must match the columns of the table.
  await context.pool.query('insert into account_visits values ($1, $2, $3, $4, $5, $6)', [
    session.id,
    session.uid,
    session.email,
    visit.uid,
    visit.email,
    new Date(visit.until),
  ])
  await touchAccount(context, session.uid)
}

/**
 * The deleted row decides who logs: of two calls at once only one gets it back, so an exit is
 * logged once, and a session without a visit logs nothing.
 */
export async function endVisit(context: AccountContext, sessionId: string): Promise<void> {
  const { rows } = await context.pool.query('delete from account_visits where "sessionId" = $1 returning *', [
    sessionId,
  ])
  for (const { visitorUid, visitorEmail, targetUid } of rows) {
    await touchAccount(context, visitorUid)
    await logVisit(context, 'EXIT', targetUid, visitorEmail)
  }
}

/**
 * Ends visits whose time is up and those whose consent, read afresh for each row, is no longer
 * open.
 */
export async function endLapsedVisits(context: AccountContext): Promise<void> {
  const { rows } = await context.pool.query('select "sessionId", "targetUid", until from account_visits')
  for (const { sessionId, targetUid, until } of rows) {
    const consent = await context.documents.find<SupportAccessWindow>([supportAccessCollection, targetUid])
    // An `until` equal to now already counts as over.
    if (until.getTime() <= Date.now() || !isSupportAccessOpen(consent)) await endVisit(context, sessionId)
  }
}

// Keeps the reminders of a claim's deadlines in line with the claim.
import { claimDeadlineKinds } from '@/core/claims/claimKinds'
import { mirrorPath, mirrorTitle, newMirror } from '@/core/claims/deadlineMirrors'
import type { Transaction, Writer } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/emails'
import type { SprawaSzkody } from '@/core/records/claim'
import type { HardDeadline } from '@/core/records/hardDeadline'
import { translate } from '@/core/text'
import type { Moment } from '@/core/time/readTimes'
import { nowIso } from '@/core/time/today'
import type { ClaimsContext } from './claimsContext'

/** For a claim that is just being stored. */
export function addDeadlineMirrors(
  writer: Writer,
  ctx: ClaimsContext,
  caseId: string,
  claim: SprawaSzkody,
  now: Moment,
): void {
  for (const deadline of claim.terminy)
    writer.set(mirrorPath(caseId, deadline.rodzaj), newMirror(ctx, caseId, claim, deadline, now))
}

/**
 * Brings the mirrors in line with the claim. One that a person has closed while the claim still has the deadline is
 * opened again, and its reminders start anew.
 */
export async function synchronizujTerminySprawy(
  tx: Transaction,
  ctx: ClaimsContext,
  caseId: string,
  claim: SprawaSzkody,
  now: Moment,
): Promise<void> {
  const mirrors = await Promise.all(
    claimDeadlineKinds.map(async (kind) => ({ kind, stored: await tx.find<HardDeadline>(mirrorPath(caseId, kind)) })),
  )
  for (const { kind, stored } of mirrors) {
    const path = mirrorPath(caseId, kind)
    const deadline = claim.terminy.find(({ rodzaj }) => rodzaj === kind)
    if (!deadline) {
      if (stored?.status === 'active') {
        const closeNote = translate('szkody.terminZamknietySam')
        tx.update(path, { status: 'done', closedAt: nowIso(now), closedBy: toLowerTrimmed(ctx.user.email), closeNote })
      }
    } else if (!stored) {
      tx.set(path, newMirror(ctx, caseId, claim, deadline, now))
    } else if (stored.date !== deadline.data || stored.status !== 'active') {
      const opened = { status: 'active', remindersSent: [], closedAt: null, closedBy: null, closeNote: '' }
      tx.update(path, { ...opened, date: deadline.data, title: mirrorTitle(claim, kind) })
    }
  }
}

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

interface ChangedClaim {
  id: string
  before: SprawaSzkody
  claim: SprawaSzkody
}

/**
 * Brings the mirrors in line with the claim. One that a person has closed opens again only when the claim has a new date
 * for it.
 */
export async function synchronizujTerminySprawy(
  tx: Transaction,
  ctx: ClaimsContext,
  { id, before, claim }: ChangedClaim,
  now: Moment,
): Promise<void> {
  const mirrors = await Promise.all(
    claimDeadlineKinds.map(async (kind) => ({ kind, stored: await tx.find<HardDeadline>(mirrorPath(id, kind)) })),
  )
  const dateIn = ({ terminy }: SprawaSzkody, kind: string) => terminy.find(({ rodzaj }) => rodzaj === kind)?.data
  for (const { kind, stored } of mirrors) {
    const path = mirrorPath(id, kind)
    const deadline = claim.terminy.find(({ rodzaj }) => rodzaj === kind)
    const isNew = dateIn(before, kind) !== deadline?.data
    const isActive = stored?.status === 'active'
    const isMoved = stored?.date !== deadline?.data
    if (!deadline) {
      if (!isActive) continue
      const [closedBy, closeNote] = [toLowerTrimmed(ctx.user.email), translate('szkody.terminZamknietySam')]
      tx.update(path, { status: 'done', closedAt: nowIso(now), closedBy, closeNote, closedByClaim: true })
    } else if (!stored) {
      if (isNew) tx.set(path, newMirror(ctx, id, claim, deadline, now))
    } else if (isActive ? isMoved : isNew && (isMoved || stored.closedByClaim)) {
      const opened = { status: 'active', remindersSent: [], closedAt: null, closedBy: null, closeNote: '' }
      tx.update(path, { ...opened, closedByClaim: false, date: deadline.data, title: mirrorTitle(claim, kind) })
    }
  }
}

// Keeps the reminders of a claim's deadlines in line with the claim.
import { claimDeadlineKinds } from '@/core/claims/claimKinds'
import { mirrorPath, mirrorTitle, newMirror } from '@/core/claims/deadlineMirrors'
import type { Transaction, Writer } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/emails'
import type { ClaimDeadlineKind, SprawaSzkody, TerminSprawy } from '@/core/records/claim'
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

interface Mirror {
  kind: ClaimDeadlineKind
  stored: HardDeadline | null
}

export function readMirrors(tx: Transaction, id: string): Promise<Mirror[]> {
  return Promise.all(
    claimDeadlineKinds.map(async (kind) => ({ kind, stored: await tx.find<HardDeadline>(mirrorPath(id, kind)) })),
  )
}

/** Earlier versions left only the note. */
function isClosedByClaim({ closedByClaim, closeNote }: HardDeadline): boolean {
  return closedByClaim ?? closeNote === translate('szkody.terminZamknietySam')
}

/** What a person has closed, also while the claim does not have it, such as between a decision and its correction. */
export function closedByPeople(mirrors: readonly Mirror[]): TerminSprawy[] {
  return mirrors.flatMap(({ kind, stored }) =>
    stored && stored.status !== 'active' && !isClosedByClaim(stored)
      ? { id: kind, rodzaj: kind, data: stored.date, deadlineId: '', zamkniety: true }
      : [],
  )
}

interface ChangedClaim {
  id: string
  before: SprawaSzkody
  claim: SprawaSzkody
  mirrors: readonly Mirror[]
}

/**
 * Brings the mirrors in line with the claim. One that a person has closed opens again only when the claim has a new date
 * for it.
 */
export function synchronizujTerminySprawy(
  tx: Transaction,
  ctx: ClaimsContext,
  { id, before, claim, mirrors }: ChangedClaim,
  now: Moment,
): void {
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
    } else if (isActive ? isMoved : isNew && (isMoved || isClosedByClaim(stored))) {
      const opened = { status: 'active', remindersSent: [], closedAt: null, closedBy: null, closeNote: '' }
      tx.update(path, { ...opened, closedByClaim: false, date: deadline.data, title: mirrorTitle(claim, kind) })
    }
  }
}

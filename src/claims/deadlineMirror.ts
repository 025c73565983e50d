// Keeps the reminders of a claim's deadlines in line with the claim.
import { claimDeadlineKinds } from '@/core/claims/claimKinds'
import { mirrorPath, mirrorTitle, newMirror, whichClaim } from '@/core/claims/deadlineMirrors'
import type { Transaction, Writer } from '@/core/database/documents'
import { sameValue } from '@/core/database/storedValues'
import { toLowerTrimmed } from '@/core/contact/emails'
import type { ClaimDeadlineKind, SprawaSzkody, TerminSprawy } from '@/core/records/claim'
import type { HardDeadline } from '@/core/records/hardDeadline'
import { translate } from '@/core/texts/text'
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
      ? { id: kind, rodzaj: kind, data: stored.szkodaData ?? stored.date, deadlineId: '', zamkniety: true }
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
 * Brings the mirrors in line with the claim. A day that somebody gave one stays, and so does his closing, until the claim
 * has a new day for it.
 */
export function synchronizujTerminySprawy(
  tx: Transaction,
  ctx: ClaimsContext,
  { id, before, claim, mirrors }: ChangedClaim,
  now: Moment,
): void {
  const dayIn = ({ terminy }: SprawaSzkody, kind: string) => terminy.find(({ rodzaj }) => rodzaj === kind)?.data
  for (const { kind, stored } of mirrors) {
    const path = mirrorPath(id, kind)
    const deadline = claim.terminy.find(({ rodzaj }) => rodzaj === kind)
    const isActive = stored?.status === 'active'
    if (!deadline) {
      if (!isActive) continue
      const [closedBy, closeNote] = [toLowerTrimmed(ctx.user.email), translate('szkody.terminZamknietySam')]
      tx.update(path, { status: 'done', closedAt: nowIso(now), closedBy, closeNote, closedByClaim: true })
    } else if (!stored) {
      if (dayIn(before, kind) !== deadline.data) tx.set(path, newMirror(ctx, id, claim, deadline, now))
    } else {
      // Earlier versions did not note it.
      const knownDay = stored.szkodaData ?? dayIn(before, kind) ?? stored.date
      const hasNewDay = knownDay !== deadline.data
      const opens = !isActive && (hasNewDay || isClosedByClaim(stored))
      if (!isActive && !opens) continue
      const date = hasNewDay ? deadline.data : stored.date
      const title = mirrorTitle({ ...claim, leadName: stored.leadName }, kind)
      const changes: Partial<HardDeadline> = {
        date,
        szkodaData: deadline.data,
        ...whichClaim(claim),
        ...((opens || date !== stored.date) && { title, remindersSent: [] }),
        ...(opens && { status: 'active', closedAt: null, closedBy: null, closeNote: '', closedByClaim: false }),
      }
      if (!sameValue({ ...stored, ...changes }, stored)) tx.update(path, changes)
    }
  }
}

// A claim's deadlines stand among the office's hard deadlines too, so that reminders of them go out.
import { claimDeadlineKinds } from '@/core/claimKinds'
import type { Path, Transaction, Writer } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/emails'
import { claimDeadlineId, hardDeadlinesCollection } from '@/core/paths'
import type { ClaimDeadlineKind, SprawaSzkody, TerminSprawy } from '@/core/records/claim'
import type { HardDeadline } from '@/core/records/hardDeadline'
import { translate } from '@/core/text'
import type { Moment } from '@/core/time/readTimes'
import { nowIso } from '@/core/time/today'
import { newHardDeadline } from '@/secretariat/hardDeadlines'
import type { ClaimsContext } from './claimsContext'
import { etykietaTerminu, podstawaTerminu, skutekTerminu } from './deadlineWording'

const reminderDays = [14, 7, 3, 1]

function mirrorPath(caseId: string, kind: ClaimDeadlineKind): Path {
  return [hardDeadlinesCollection, claimDeadlineId(caseId, kind)]
}

function titleOf({ rodzaj, leadName }: SprawaSzkody, kind: ClaimDeadlineKind): string {
  return `${translate(etykietaTerminu(kind, rodzaj))}: ${leadName}`.trim()
}

function newMirror(
  { user }: ClaimsContext,
  caseId: string,
  claim: SprawaSzkody,
  { rodzaj: kind, data }: TerminSprawy,
  now: Moment,
): HardDeadline {
  const deadline = newHardDeadline(
    {
      orgId: claim.orgId,
      ownerUid: user.uid,
      ownerEmail: user.email,
      leadId: claim.leadId,
      leadName: claim.leadName,
      title: titleOf(claim, kind),
      kind: 'szkoda',
      date: data,
      consequence: translate(skutekTerminu(kind)),
      notes: translate(podstawaTerminu(kind, claim.rodzaj)),
      steps: reminderDays,
      actorEmail: user.email,
    },
    now,
  )
  return { ...deadline, szkodaId: caseId, szkodaTermin: kind }
}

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
      tx.update(path, { ...opened, date: deadline.data, title: titleOf(claim, kind) })
    }
  }
}

import { toLowerTrimmed } from '@/core/emails'
import { newSecretariatRequest, type NewRequest } from '@/core/newSecretariatRequest'
import { absencesCollection, secretariatRequestsCollection } from '@/core/paths'
import type { Absence } from '@/core/records/office'
import { nowIso } from '@/core/time/today'
import { type Database, newDocumentId, runBatch } from '@/platform/database'

export const absenceKinds = ['Urlop', 'Zwolnienie', 'Delegacja', 'Szkolenie', 'Inne'] as const

type Said = Pick<Absence, 'orgId' | 'userUid' | 'userEmail' | 'from' | 'to'>
type MayBeSaid = Pick<Absence, 'userName' | 'kind' | 'note' | 'substituteUid' | 'substituteEmail' | 'substituteName'>
export type NewAbsence = Said & Partial<MayBeSaid>

/**
 * The absence and what it asks of the served advisers are stored together, so trying again never doubles them.
 * Gives the absence's id.
 */
export async function createAbsence(
  db: Database,
  said: NewAbsence,
  requests: readonly NewRequest[] = [],
): Promise<string> {
  const id = newDocumentId()
  const userEmail = toLowerTrimmed(said.userEmail)
  const absence: Absence = {
    orgId: said.orgId,
    userUid: said.userUid,
    userEmail,
    userName: said.userName ?? '',
    from: said.from,
    to: said.to,
    kind: absenceKinds.find((kind) => kind === said.kind) ?? 'Urlop',
    note: (said.note ?? '').trim(),
    substituteUid: said.substituteUid || null,
    substituteEmail: toLowerTrimmed(said.substituteEmail) || null,
    substituteName: said.substituteName ?? '',
    createdAt: nowIso(),
    createdBy: userEmail,
  }
  await runBatch(db, (batch) => {
    batch.create([absencesCollection, id], absence)
    for (const request of requests) {
      batch.create([secretariatRequestsCollection, newDocumentId()], newSecretariatRequest(request))
    }
  })
  return id
}

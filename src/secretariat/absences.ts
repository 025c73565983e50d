import { toLowerTrimmed } from '@/core/contact/emails'
import type { Stored } from '@/core/database/documents'
import { newSecretariatRequest, type NewRequest } from '@/core/secretariat/newSecretariatRequest'
import { absencesCollection, secretariatRequestsCollection } from '@/core/database/paths'
import type { Absence } from '@/core/records/office'
import type { SecretariatRequest } from '@/core/records/secretariat'
import { nowIso } from '@/core/time/today'
import { withdrawal } from './requests'
import { type Database, newDocumentId, readList, runBatch, runTransaction, where } from '@/platform/database'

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

const storedTogetherMs = 1000

/**
 * Whoever entered it takes it back, and with it the requests for a substitute that no adviser has answered yet. Says how
 * many.
 */
export async function takeBackAbsence(db: Database, { id, userUid, createdAt }: Stored<Absence>): Promise<number> {
  const isOfIt = (request: SecretariatRequest) =>
    request.kind === 'substitution' &&
    request.status === 'open' &&
    Math.abs(Date.parse(request.createdAt) - Date.parse(createdAt)) < storedTogetherMs
  const open = [where('assistantUid', '==', userUid), where('status', '==', 'open')]
  const asked = await readList<SecretariatRequest>(db, [secretariatRequestsCollection], open)
  return runTransaction(db, async (tx) => {
    let withdrawn = 0
    for (const { id: requestId } of asked.filter(isOfIt)) {
      const path = [secretariatRequestsCollection, requestId]
      // He may be answering just now.
      const request = await tx.read<SecretariatRequest>(path)
      if (!isOfIt(request)) continue
      tx.update(path, withdrawal())
      withdrawn++
    }
    tx.delete([absencesCollection, id])
    return withdrawn
  })
}

// Who works alone takes his clients and his office with him. An office with other people keeps everything.
import { type Condition, limitTo, type Path, where } from '@/core/database/documents'
import * as paths from '@/core/paths'
import type { Lead } from '@/core/records/lead'
import { czyRolaMenadzera, isRealOfficeId, noOfficeId } from '@/core/people/roles'
import type { Caller } from '../../../access/caller'
import { filesOfOffice } from '../../../files/filesOfOffice'
import type { Services } from '../../../services'
import { deleteMatching } from '../erasing/deleteMatching'
import { eraseClientRecords } from '../erasing/eraseClientRecords'

/** Their records carry the office in `orgId`. */
const officeCollections = [
  paths.consentsCollection,
  paths.callEventsCollection,
  paths.auditLogsCollection,
  paths.loginHistoryCollection,
  'uprawnienia_agentow',
  'rozmowy_1na1',
  'podsumowania_tygodnia',
  'notatki_menadzera',
  'pochwaly',
]

function officeDocuments(orgId: string): Path[] {
  return [[paths.officeLogosCollection, orgId], paths.dataPath('dev_boards', orgId), paths.organizationPath(orgId)]
}

export async function eraseBusiness(services: Services, caller: Caller): Promise<void> {
  const { documents } = services
  const ownsOfficeId = await isSoleHolder(services, caller)
  if (isRealOfficeId(caller.orgId) && !ownsOfficeId) return

  await eraseLeads(services, where('agentUid', '==', caller.uid))
  await deleteMatching(documents, [paths.callEventsCollection], where('agentEmail', '==', caller.email))
  await deleteMatching(documents, [paths.leadLoansCollection], where('ownerUid', '==', caller.uid))
  await deleteMatching(documents, [paths.hardDeadlinesCollection], where('ownerUid', '==', caller.uid))
  if (ownsOfficeId) await eraseOffice(services, caller.orgId)
}

/** The last adviser left in somebody's office does not own it, and neither does a manager inside a structure. */
async function isSoleHolder(
  { documents, settings }: Services,
  { orgId, organization, profile }: Caller,
): Promise<boolean> {
  if ([noOfficeId, settings.APP_ID, settings.HEAD_OFFICE_ID].includes(orgId)) return false
  if (isRealOfficeId(orgId) && (!czyRolaMenadzera(profile) || organization?.strukturaId)) return false
  const members = await documents.list(paths.dataPath(paths.usersCollection), [where('orgId', '==', orgId), limitTo(2)])
  return members.length === 1
}

function eraseLeads(services: Services, condition: Condition): Promise<void> {
  return deleteMatching<Lead>(services.documents, [paths.leadsCollection], condition, (lead) =>
    eraseClientRecords(services, lead),
  )
}

async function eraseOffice(services: Services, orgId: string): Promise<void> {
  const { documents, files } = services
  const ofOffice = where('orgId', '==', orgId)
  await eraseLeads(services, ofOffice)
  for (const collection of officeCollections) await deleteMatching(documents, [collection], ofOffice)
  for (const { path } of await filesOfOffice(services, orgId)) await files.delete(path)
  await documents.batch((batch) => officeDocuments(orgId).forEach((path) => batch.delete(path)))
}

// Who works alone takes his clients and his office with him. An office with other people keeps everything.
import { limitTo, where } from '@/core/database/documents'
import { dataPath, usersCollection } from '@/core/database/paths'
import { czyRolaMenadzera, isRealOfficeId, noOfficeId } from '@/core/people/roles'
import type { Caller } from '../../../access/caller'
import { filesOfOffice } from '../../../files/filesOfOffice'
import { eraseOffice } from '../../../lifecycle/eraseRecords'
import type { Services } from '../../../services'

export async function eraseBusiness(services: Services, caller: Caller): Promise<void> {
  const { uid, email } = caller
  const orgId = (await isSoleHolder(services, caller)) ? caller.orgId : null
  if (isRealOfficeId(caller.orgId) && !orgId) return

  await eraseOffice(services, { uid, email, orgId })
  if (orgId) for (const { path } of await filesOfOffice(services, orgId)) await services.files.delete(path)
}

/** The last adviser left in somebody's office does not own it, and neither does a manager inside a structure. */
async function isSoleHolder(
  { documents, settings }: Services,
  { orgId, organization, profile }: Caller,
): Promise<boolean> {
  if ([noOfficeId, settings.APP_ID, settings.HEAD_OFFICE_ID].includes(orgId)) return false
  if (isRealOfficeId(orgId) && (!czyRolaMenadzera(profile) || organization?.strukturaId)) return false
  const members = await documents.list(dataPath(usersCollection), [where('orgId', '==', orgId), limitTo(2)])
  return members.length === 1
}

import { where } from '@/core/database/documents'
import { countedInOffice } from '@/core/leads/countedInOffice'
import {
  leadIndexCollection,
  leadsCollection,
  organizationsCollection,
  dataPath,
  usersCollection,
} from '@/core/database/paths'
import type { Organization } from '@/core/records/organization'
import { serverFunction } from '../frame/serverFunction'

/** Each office with its accounts and clients. Where the index has fewer of them, some do not show in any list. */
export default serverFunction({
  caller: 'super-admin',
  async handle({ documents }) {
    const offices = await documents.list<Organization>([organizationsCollection])
    const biura = await Promise.all(
      offices.map(async ({ id }) => {
        const [leads, index, konta] = await Promise.all([
          documents.count([leadsCollection], [countedInOffice(id)]),
          documents.count([leadIndexCollection], [countedInOffice(id)]),
          documents.count(dataPath(usersCollection), [where('orgId', '==', id)]),
        ])
        return { orgId: id, leads, index, konta }
      }),
    )
    return { biura }
  },
})

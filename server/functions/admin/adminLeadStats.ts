import { where } from '@/core/database/documents'
import { leadIndexCollection, leadsCollection, organizationsCollection, dataPath, usersCollection } from '@/core/paths'
import type { Organization } from '@/core/records/organization'
import { serverFunction } from '../frame/serverFunction'

/** Each office with its accounts and clients. Where the index has fewer of them, some do not show in any list. */
export default serverFunction({
  caller: 'super-admin',
  async handle({ documents }) {
    const offices = await documents.list<Organization>([organizationsCollection])
    const biura = await Promise.all(
      offices.map(async ({ id }) => {
        const ofOffice = [where('orgId', '==', id)]
        const [leads, index, konta] = await Promise.all([
          documents.count([leadsCollection], ofOffice),
          documents.count([leadIndexCollection], ofOffice),
          documents.count(dataPath(usersCollection), ofOffice),
        ])
        return { orgId: id, leads, index, konta }
      }),
    )
    return { biura }
  },
})

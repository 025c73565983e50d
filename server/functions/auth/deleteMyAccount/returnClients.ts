// Whoever was moved to another office has kept his clients of the old one. They stay there, without an adviser.
import { allOf, arrayUnion, not, where } from '@/core/database/documents'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { dataPath, leadIndexCollection, leadPath, usersCollection } from '@/core/database/paths'
import { czyRolaMenadzera } from '@/core/people/roles'
import type { LeadIndexRecord } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'
import type { Caller } from '../../../access/caller'
import { isOfRealOffice } from '../../../access/conditions'
import { noOwner } from '../../../access/leads/findOwner'
import { sayTo } from '../../../say'
import type { Services } from '../../../services'
import { tellPerson } from '../../../tellPerson'

export async function returnClients({ documents }: Services, { uid, email, orgId }: Caller): Promise<void> {
  const isElsewhere = allOf(where('agentUid', '==', uid), isOfRealOffice, not(where('orgId', '==', orgId)))
  const returned = new Map<string, number>()
  for (const lead of await documents.list<LeadIndexRecord>([leadIndexCollection], [isElsewhere])) {
    const entry = makeHistoryEntry('system', 'Opiekun usunął konto. Klient czeka na nowego.', email)
    await documents.update(leadPath(lead.id), { ...noOwner, history: arrayUnion(entry) })
    returned.set(lead.orgId!, (returned.get(lead.orgId!) ?? 0) + 1)
  }
  for (const [office, n] of returned) {
    const staff = await documents.list<UserProfile>(dataPath(usersCollection), [where('orgId', '==', office)])
    const managers = staff.filter((person) => czyRolaMenadzera(person) && !person.isBlocked)
    await documents.batch((batch) => {
      for (const manager of managers)
        tellPerson(batch, manager.email, sayTo(manager)('server.clientsReturned', { who: email, n }))
    })
  }
}

// Whoever was moved to another office has kept his clients of the old one. Its managers hear that they need a new adviser.
import { where } from '@/core/database/documents'
import { dataPath, usersCollection } from '@/core/database/paths'
import { czyRolaMenadzera } from '@/core/people/roles'
import type { UserProfile } from '@/core/records/user'
import type { Caller } from '../../../access/caller'
import { freeClients } from '../../../lifecycle/freeClients'
import { sayTo } from '../../../say'
import type { Services } from '../../../services'
import { tellPerson } from '../../../tellPerson'

export async function returnClients({ documents }: Services, caller: Caller): Promise<void> {
  for (const [office, n] of await freeClients(documents, caller, 'Opiekun usunął konto.')) {
    const staff = await documents.list<UserProfile>(dataPath(usersCollection), [where('orgId', '==', office)])
    const managers = staff.filter((person) => czyRolaMenadzera(person) && !person.isBlocked)
    await documents.batch((batch) => {
      for (const manager of managers)
        tellPerson(batch, manager.email, sayTo(manager)('server.clientsReturned', { who: caller.email, n }))
    })
  }
}

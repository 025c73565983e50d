// The clients whom somebody had in other offices than his own stay there, without an adviser.
import { allOf, arrayUnion, not, where } from '@/core/database/documents'
import { leadIndexCollection, leadPath } from '@/core/database/paths'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import type { LeadIndexRecord } from '@/core/records/lead'
import { isOfRealOffice } from '../access/conditions'
import { noOwner } from '../access/leads/findOwner'
import type { Documents } from '../database/contract'

/** What hangs on a client is freed within his own write. */
const atOnce = 8

interface Leaver {
  uid: string
  email: string
  orgId: string
}

const ofOtherOffices = ({ orgId }: Leaver) => allOf(isOfRealOffice, not(where('orgId', '==', orgId)))

/** How many in each office. `reason` is the first sentence of the entry in their history. */
export async function freeClients(documents: Documents, leaver: Leaver, reason: string): Promise<Map<string, number>> {
  const own = where('agentUid', '==', leaver.uid)
  const leads = await documents.list<LeadIndexRecord>([leadIndexCollection], [own, ofOtherOffices(leaver)])
  const history = arrayUnion(makeHistoryEntry('system', `${reason} Klient czeka na nowego.`, leaver.email))
  const freed = new Map<string, number>()
  for (let start = 0; start < leads.length; start += atOnce) {
    const some = leads.slice(start, start + atOnce)
    await Promise.all(some.map(({ id }) => documents.update(leadPath(id), { ...noOwner, history })))
    for (const lead of some) freed.set(lead.orgId!, (freed.get(lead.orgId!) ?? 0) + 1)
  }
  return freed
}

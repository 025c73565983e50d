// Keeps the light copies from which lists of leads are read.
import { where } from '@/core/database/documents'
import { leadIndexCollection, leadPath, leadsCollection } from '@/core/database/paths'
import type { LeadFields } from '@/core/records/lead'
import { changedFields, withoutFields } from '../access/fields'
import type { Documents, Follower } from '../database/contract'
import { forEachMatching } from './frame/forEachMatching'
import { job } from './frame/job'
import { leadIndexRecord } from './leadIndex/leadIndexRecord'

const mirror: Follower<LeadFields> = {
  collection: leadsCollection,
  copyFormat: 12,
  follow({ id, before, after }, tx) {
    if (!after) return tx.delete([leadIndexCollection, id])
    // A draft is saved every few seconds while somebody types, and no list shows it.
    if (before && changedFields(before, after).every((name) => name === 'analizaSzkic')) return
    tx.set([leadIndexCollection, id], leadIndexRecord(after, Date.now()))
  },
}

async function refresh(documents: Documents, id: string, now: number): Promise<void> {
  await documents.transaction(async (tx) => {
    const lead = await tx.find<LeadFields>(leadPath(id))
    if (lead) tx.set([leadIndexCollection, id], leadIndexRecord(withoutFields(lead, ['id']), now))
    else tx.delete([leadIndexCollection, id])
  })
}

export default job({
  followers: [mirror],
  every: { minutes: 5 },
  async run({ documents, now }) {
    const isStale = where('staleAt', '<=', now.getTime())
    await forEachMatching(documents, [leadIndexCollection], isStale, ({ id }) => refresh(documents, id, now.getTime()))
  },
})

// A deadline bears the `secretariatMode` of its client, so that its rule and its reminders can go by it.
import { where } from '@/core/database/documents'
import { hardDeadlinesCollection, leadPath, leadsCollection } from '@/core/paths'
import type { HardDeadline } from '@/core/records/hardDeadline'
import type { LeadFields } from '@/core/records/lead'
import type { Follower } from '../database/contract'
import { job } from './frame/job'

const markDeadlines: Follower<HardDeadline> = {
  collection: hardDeadlinesCollection,
  copyFormat: 1,
  async complete({ after }, reader) {
    const lead = after.leadId ? await reader.find<LeadFields>(leadPath(after.leadId)) : null
    // A backup may bring it back before its client.
    return { ...after, secretariatMode: (lead ?? after).secretariatMode ?? null }
  },
}

const followMode: Follower<LeadFields> = {
  collection: leadsCollection,
  copyFormat: null,
  async follow({ id, before, after }, tx) {
    const secretariatMode = after?.secretariatMode ?? null
    if (!after || secretariatMode === (before?.secretariatMode ?? null)) return
    for (const deadline of await tx.list([hardDeadlinesCollection], [where('leadId', '==', id)]))
      tx.update([hardDeadlinesCollection, deadline.id], { secretariatMode })
  },
}

export default job({ followers: [markDeadlines, followMode] })

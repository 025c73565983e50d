// Whoever stands in for an adviser answers questions about clients whom he may not open. The server notes his answer there.
import { arrayUnion } from '@/core/database/documents'
import { leadPath, secretariatRequestsCollection } from '@/core/database/paths'
import { toHistoryArray } from '@/core/leads/leadHistory'
import type { LeadFields } from '@/core/records/lead'
import type { SecretariatRequest } from '@/core/records/secretariat'
import { answerEntry } from '@/core/secretariat/answerEntry'
import type { Follower } from '../database/contract'
import { assistantsOf } from '../secretariat/assistantUidsOf'
import { job } from './frame/job'

const noteAnswer: Follower<SecretariatRequest> = {
  collection: secretariatRequestsCollection,
  copyFormat: null,
  async follow({ id, before, after }, tx) {
    if (before?.status !== 'open' || !after?.leadId || !after.decision || !after.decidedBy) return
    const lead = await tx.find<LeadFields>(leadPath(after.leadId))
    // Of his own client the adviser has noted it himself, and so has a manager.
    if (!lead?.agentUid || lead.agentUid === after.bossUid) return
    if (toHistoryArray(lead.history).some((entry) => entry.id === id)) return
    const assistants = await assistantsOf(tx, lead.agentUid, new Date())
    if (!assistants.some(({ assistantUid }) => assistantUid === after.assistantUid)) return
    tx.update(leadPath(after.leadId), { history: arrayUnion(answerEntry(id, after, after.decision, after.decidedBy)) })
  },
}

export default job({ followers: [noteAnswer] })

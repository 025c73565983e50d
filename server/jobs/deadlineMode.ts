// A deadline bears the name of its client, and his `secretariatMode`, so that its rule and its reminders can go by it.
import { where } from '@/core/database/documents'
import { whichClaim } from '@/core/claims/deadlineMirrors'
import { claimPath, hardDeadlinesCollection, leadPath, leadsCollection } from '@/core/database/paths'
import type { SprawaSzkody } from '@/core/records/claim'
import type { HardDeadline } from '@/core/records/hardDeadline'
import type { LeadFields } from '@/core/records/lead'
import type { Follower, Reader } from '../database/contract'
import { job } from './frame/job'

const nameOf = (lead: LeadFields | null) => lead?.name || lead?.companyName || ''

/** What changes on a deadline with its client's name. One without a name has lost it with its client's data. */
function renamed(lead: LeadFields | null, { leadName: old, title = '' }: HardDeadline): Partial<HardDeadline> {
  const leadName = nameOf(lead)
  if (!old || !leadName || old === leadName) return {}
  return { leadName, title: title.replace(`: ${old}`, () => `: ${leadName}`) }
}

/** Those of earlier versions do not say of which claim they are. */
async function withClaim(deadline: HardDeadline, reader: Reader): Promise<HardDeadline> {
  if (!deadline.szkodaId || deadline.miejsce !== undefined) return deadline
  const claim = await reader.find<SprawaSzkody>(claimPath(deadline.szkodaId))
  return claim ? { ...deadline, ...whichClaim(claim) } : deadline
}

const markDeadlines: Follower<HardDeadline> = {
  collection: hardDeadlinesCollection,
  // With the third form its client knows that he has one, with the fourth it says where the claim happened.
  copyFormat: 4,
  async complete({ after }, reader) {
    const lead = after.leadId ? await reader.find<LeadFields>(leadPath(after.leadId)) : null
    // A backup may bring it back before its client.
    const secretariatMode = (lead ?? after).secretariatMode ?? null
    return withClaim({ ...after, ...renamed(lead, after), secretariatMode }, reader)
  },
  async follow({ after }, tx) {
    const lead = after?.leadId ? await tx.find<LeadFields>(leadPath(after.leadId)) : null
    if (lead && !lead.hasDeadlines) tx.update(leadPath(lead.id), { hasDeadlines: true })
  },
}

const followLead: Follower<LeadFields> = {
  collection: leadsCollection,
  copyFormat: null,
  async follow({ id, before, after }, tx, authorUid) {
    if (!after) return
    const secretariatMode = after.secretariatMode ?? null
    const isSame = secretariatMode === (before?.secretariatMode ?? null) && nameOf(before) === nameOf(after)
    // A client may come out of a backup after his deadlines, and one of an earlier version does not know of them.
    if (before ? isSame || !after.hasDeadlines : authorUid) return
    const deadlines = await tx.list<HardDeadline>([hardDeadlinesCollection], [where('leadId', '==', id)])
    for (const deadline of deadlines)
      tx.update([hardDeadlinesCollection, deadline.id], { secretariatMode, ...renamed(after, deadline) })
  },
}

export default job({ followers: [markDeadlines, followLead] })

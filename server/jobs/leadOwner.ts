// A lead names its owner twice, by uid and by e-mail. This keeps the two together; meetings, claims
// and what comes from his portal go with them.
import { where } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/emails'
import { isLentTo } from '@/core/leads/leadAccess'
import {
  claimDeadlinePrefix,
  claimsCollection,
  hardDeadlinesCollection,
  leadsCollection,
  panelAccessCollection,
  panelPoliciesCollection,
  panelRequestsCollection,
} from '@/core/paths'
import type { LeadFields, LeadMeeting } from '@/core/records/lead'
import { recordsIn } from '../access/fields'
import { findOwner, noOwner, ownerOf } from '../access/leads/findOwner'
import type { Follower, Reader } from '../database/contract'
import { isBoughtFromAgent } from '../exchange/isBoughtFromAgent'
import { job } from './frame/job'

async function withOneOwner(before: LeadFields | null, after: LeadFields, reader: Reader): Promise<LeadFields> {
  const old = ownerOf(before)
  const named = ownerOf(after)
  const byEmail = named.agentEmail !== old.agentEmail
  const byUid = named.agentUid !== old.agentUid
  if (byEmail === byUid) return after.agentEmail ? { ...after, agentEmail: named.agentEmail } : after

  // Where nobody answers to the new name, the former owner must still lose the lead.
  const unknown = { ...noOwner, ...(byEmail ? { agentEmail: named.agentEmail } : { agentUid: named.agentUid }) }
  return { ...after, ...((await findOwner(before, after, reader)) ?? unknown) }
}

/** What is still open must neither remind the person who has lost the client, nor be missing in his agent's calendar. */
function withMeetingsHandedOver(before: LeadFields | null, after: LeadFields): LeadFields {
  const { agentEmail } = ownerOf(after)
  const helper = { email: before?.supporterEmail }
  const leavers = [
    ownerOf(before).agentEmail !== agentEmail && ownerOf(before).agentEmail,
    before && isLentTo(before, helper) && !isLentTo(after, helper) && toLowerTrimmed(helper.email),
  ].filter(Boolean)
  const isLeft = ({ user, completed }: LeadMeeting) => !completed && leavers.includes(toLowerTrimmed(user))
  if (leavers.length === 0 || !recordsIn(after.meetings).some(isLeft)) return after
  return {
    ...after,
    meetings: after.meetings?.map((meeting) =>
      meeting && isLeft(meeting) ? { ...meeting, user: agentEmail } : meeting,
    ),
  }
}

const keepOwner: Follower<LeadFields> = {
  collection: leadsCollection,
  copyFormat: null,

  complete: async ({ before, after }, reader) =>
    withMeetingsHandedOver(before, await withOneOwner(before, after, reader)),

  async follow({ id, before, after }, tx) {
    const { agentUid, agentEmail } = ownerOf(after)
    if (!before || !after || agentUid === ownerOf(before).agentUid || isBoughtFromAgent(before, after)) return

    const ofLead = [where('leadId', '==', id)]
    const [claims, deadlines] = await Promise.all([
      tx.list([claimsCollection], ofLead),
      tx.list([hardDeadlinesCollection], ofLead),
    ])
    for (const collection of [panelAccessCollection, panelRequestsCollection, panelPoliciesCollection]) {
      for (const record of await tx.list([collection], ofLead)) {
        tx.update([collection, record.id], { agentUid, orgId: after.orgId ?? '' })
      }
    }
    for (const claim of claims) tx.update([claimsCollection, claim.id], { agentUid, agentEmail, orgId: after.orgId })
    for (const deadline of deadlines.filter((found) => found.id.startsWith(claimDeadlinePrefix))) {
      tx.update([hardDeadlinesCollection, deadline.id], { ownerUid: agentUid, ownerEmail: agentEmail })
    }
  },
}

export default job({ followers: [keepOwner] })

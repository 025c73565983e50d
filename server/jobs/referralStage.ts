// Keeps a referral in step with its client's card.
import { leadsCollection, organizationPath, referralsCollection, userPath } from '@/core/database/paths'
import { getEffectiveFinancialPreferences } from '@/core/people/structurePolicy'
import { boughtPolicies, isOutOfList } from '@/core/policies/sales'
import type { LeadFields } from '@/core/records/lead'
import type { Organization } from '@/core/records/organization'
import type { Polecenie } from '@/core/records/referrer'
import type { UserProfile } from '@/core/records/user'
import { changedFields } from '../access/fields'
import type { Follower } from '../database/contract'
import { referralAfter, stageOf } from '../referrers/referralProgress'
import { job } from './frame/job'

const telling = ['agentUid', 'status', 'deleted', 'amount', 'premiumType', 'activePolicy', 'policies']

const keepStage: Follower<LeadFields> = {
  collection: leadsCollection,
  // With the second form a referral tells each sale, and offers no reward for a policy that was given up. With the third
  // it names the colleague who has got the client, with the fourth it marks granted rewards whose policy was given up, with
  // the fifth also those whose sale was undone.
  copyFormat: 5,
  async follow({ before, after }, tx) {
    const lead = after ?? before
    if (!lead?.polecenieId) return
    const isTelling = !before || !after || changedFields(before, after).some((name) => telling.includes(name))
    // Its day may have come since.
    if (!isTelling && !boughtPolicies(after).some(isOutOfList)) return
    const path = [referralsCollection, lead.polecenieId]
    const referral = await tx.find<Polecenie>(path)
    if (!referral) return

    const agent = lead.agentUid ? await tx.find<UserProfile>(userPath(lead.agentUid)) : null
    const office = lead.orgId ? await tx.find<Organization>(organizationPath(lead.orgId)) : null
    const stage = stageOf(lead, !after || after.deleted)
    const changes = referralAfter(referral, lead, stage, getEffectiveFinancialPreferences(agent, office))
    if (changes) tx.update(path, changes)
  },
}

export default job({ followers: [keepStage] })

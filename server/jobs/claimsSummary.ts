// Keeps the summary of a client's claims on his record.
import { where } from '@/core/database/documents'
import { sameValue } from '@/core/database/storedValues'
import { skrotSzkod } from '@/core/claims/claimsSummary'
import { claimsCollection, leadPath } from '@/core/paths'
import type { SprawaSzkody } from '@/core/records/claim'
import type { Lead } from '@/core/records/lead'
import { dzisIso } from '@/core/time/today'
import type { Follower } from '../database/contract'
import { job } from './frame/job'

const keepSummary: Follower<SprawaSzkody> = {
  collection: claimsCollection,
  copyFormat: 1,
  async follow({ before, after }, tx) {
    const { leadId } = (after ?? before)!
    const lead = await tx.find<Lead>(leadPath(leadId))
    if (!lead) return
    const claims = await tx.list<SprawaSzkody>([claimsCollection], [where('leadId', '==', leadId)])
    const szkodySkrot = skrotSzkod(claims, dzisIso())
    if (!sameValue(lead.szkodySkrot, szkodySkrot)) tx.update(leadPath(leadId), { szkodySkrot })
  },
}

export default job({ followers: [keepSummary] })

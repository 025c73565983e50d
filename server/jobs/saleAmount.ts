// The amount of a sold client is the year's premium. It stays true when he comes to that status, or leaves it, by no
// more than a change of status: on the board, by voice, in a note.
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import { annualValue } from '@/core/leads/sale'
import { leadsCollection } from '@/core/paths'
import type { LeadFields } from '@/core/records/lead'
import { changedFields } from '../access/fields'
import type { Follower } from '../database/contract'
import { job } from './frame/job'

const keepAnnual: Follower<LeadFields> = {
  collection: leadsCollection,
  copyFormat: null,
  complete({ before, after }) {
    const isSold = after.status === statusSprzedana
    if (!before || isSold === (before.status === statusSprzedana)) return after
    if (changedFields(before, after).some((name) => name === 'amount' || name === 'premiumType')) return after
    const value = annualValue(before)
    return value > 0 ? { ...after, amount: value.toFixed(2), premiumType: 'roczna' } : after
  },
}

export default job({ followers: [keepAnnual] })

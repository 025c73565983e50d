import { where } from '@/core/database/documents'
import { delegationMirrorDocId, delegationMirrorsCollection, delegationsCollection } from '@/core/paths'
import { accessByConsents, isDelegationActive } from '@/core/people/delegationRules'
import type { Delegation } from '@/core/records/secretariat'
import { nowIso, warsawToday } from '@/core/time/today'
import { job } from './frame/job'

/**
 * A substitute's rights end by themselves after his last day. This makes the records say so, and leaves him what another
 * consent gives him for longer.
 */
export default job({
  at: ['00:05'],
  async run({ documents, now }) {
    const lapsed = await documents.list<Delegation>(
      [delegationsCollection],
      [where('status', '==', 'active'), where('temporary', '==', true), where('expiresAt', '<', warsawToday(now))],
    )
    const revocation = { status: 'revoked', revokedAt: nowIso(now) }

    for (const { id } of lapsed) {
      await documents.transaction(async (tx) => {
        // The adviser may have granted it anew in the meantime.
        const delegation = await tx.find<Delegation>([delegationsCollection, id])
        if (delegation?.status !== 'active' || isDelegationActive(delegation, now)) return
        const { bossUid, bossEmail, assistantUid } = delegation
        const mirror = [delegationMirrorsCollection, delegationMirrorDocId(bossEmail, assistantUid)]
        const lasting = delegation.consents?.filter(({ expiresAt }) => expiresAt >= warsawToday(now)) ?? []
        const remaining = lasting.length > 0 && accessByConsents(lasting)
        tx.update([delegationsCollection, id], remaining || revocation)
        tx.set(mirror, { bossUid, ...(remaining ? { scope: remaining.scope } : revocation) }, { merge: true })
      })
    }
  },
})

import { where } from '@/core/database/documents'
import { delegationMirrorDocId, delegationMirrorsCollection, delegationsCollection } from '@/core/paths'
import { isDelegationActive } from '@/core/people/delegationRules'
import type { Delegation } from '@/core/records/secretariat'
import { nowIso, warsawToday } from '@/core/time/today'
import { job } from './frame/job'

/** A substitute's rights end by themselves after his last day. This only makes the records say so. */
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
        tx.update([delegationsCollection, id], revocation)
        tx.set(mirror, { bossUid, ...revocation }, { merge: true })
      })
    }
  },
})

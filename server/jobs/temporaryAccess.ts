// A substitute's rights begin and end by themselves, and end with the absence for which they were given.
import { type Transaction, where } from '@/core/database/documents'
import {
  absencesCollection,
  delegationMirrorDocId,
  delegationMirrorsCollection,
  delegationsCollection,
} from '@/core/database/paths'
import { accessByConsents, consentsOf } from '@/core/people/delegationRules'
import { sameValue } from '@/core/database/storedValues'
import type { Absence } from '@/core/records/office'
import type { Delegation, SubstituteConsent } from '@/core/records/secretariat'
import { nowIso, warsawToday } from '@/core/time/today'
import type { Follower } from '../database/contract'
import { job } from './frame/job'

/** Leaves him what other consents give him. */
function keepOnly(
  tx: Transaction,
  delegation: Delegation & { id: string },
  lasting: readonly SubstituteConsent[],
  now = new Date(),
): void {
  const { id, bossUid, bossEmail, assistantUid } = delegation
  const mirror = [delegationMirrorsCollection, delegationMirrorDocId(bossEmail, assistantUid)]
  const revocation = { status: 'revoked', revokedAt: nowIso(now) }
  const remaining = lasting.length > 0 && accessByConsents(lasting, warsawToday(now))
  if (remaining && sameValue({ ...delegation, ...remaining }, delegation)) return
  tx.update([delegationsCollection, id], remaining || revocation)
  tx.set(mirror, { bossUid, ...(remaining ? { scope: remaining.scope } : revocation) }, { merge: true })
}

const endWithAbsence: Follower<Absence> = {
  collection: absencesCollection,
  copyFormat: null,
  async follow({ before, after }, tx) {
    if (!before?.substituteUid || after) return
    const { userUid, userEmail, substituteUid, to } = before
    const isOfIt = (consent: SubstituteConsent) => consent.replacingEmail === userEmail && consent.expiresAt === to
    // Entered twice, it may be taken back once.
    const others = await tx.list<Absence>([absencesCollection], [where('substituteUid', '==', substituteUid)])
    if (others.some((other) => other.userUid === userUid && other.to === to)) return

    const given = [where('assistantUid', '==', substituteUid), where('status', '==', 'active')]
    for (const delegation of await tx.list<Delegation>([delegationsCollection], given)) {
      const consents = delegation.temporary ? consentsOf(delegation) : []
      if (consents.some(isOfIt)) {
        const lasting = consents.filter((consent) => !isOfIt(consent))
        keepOnly(tx, delegation, lasting)
      }
    }
  },
}

/** The records say what the rights have said since midnight. */
export default job({
  followers: [endWithAbsence],
  at: ['00:05'],
  async run({ documents, now }) {
    const today = warsawToday(now)
    const given = await documents.list<Delegation>(
      [delegationsCollection],
      [where('status', '==', 'active'), where('temporary', '==', true)],
    )
    for (const { id } of given) {
      await documents.transaction(async (tx) => {
        // The adviser may have granted it anew in the meantime.
        const delegation = await tx.find<Delegation>([delegationsCollection, id])
        if (delegation?.status !== 'active' || !delegation.temporary) return
        keepOnly(
          tx,
          delegation,
          consentsOf(delegation).filter(({ expiresAt }) => expiresAt >= today),
          now,
        )
      })
    }
  },
})

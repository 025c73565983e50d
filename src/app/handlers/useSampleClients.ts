import { useEffect } from 'react'
import { limitTo, where } from '@/core/database/documents'
import { leadsCollection, userPath } from '@/core/database/paths'
import type { SessionUser, UserProfile } from '@/core/records/user'
import { officeIdOf } from '@/core/people/roles'
import { currentLanguage, translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import { errorMessage } from '@/core/texts/userError'
import { seedSampleClients } from '@/leads/sampleClients/seedSampleClients'
import { db, readList, runTransaction } from '@/platform/database'

/** Older accounts get none. */
const samplesSince = '2026-07-07T00:00:00.000Z'

let hasTried = false

/** A new account without a single client gets the training ones, once. */
export function useSampleClients({ uid, email, orgId, createdAt }: SessionUser, setAiToast: SetToast): void {
  useEffect(() => {
    if (hasTried || !createdAt || createdAt < samplesSince) return
    hasTried = true
    seedFirstTime(uid, email, officeIdOf({ orgId })).then(
      (isSeeded) => isSeeded && setAiToast({ type: 'success', message: translate('app.demoLeadsSeeded') }),
      (error: unknown) => console.warn('Demo seed (pierwsze logowanie):', errorMessage(error)),
    )
  }, [uid, email, orgId, createdAt, setAiToast])
}

/** Whoever has had clients gets none later, such as while a colleague looks after his. */
async function seedFirstTime(uid: string, email: string, orgId: string): Promise<boolean> {
  const own = await readList(db, [leadsCollection], [where('agentUid', '==', uid), limitTo(1)])
  return (await claimSeeding(uid)) && own.length === 0 && seedSampleClients(uid, email, orgId, currentLanguage())
}

/** Of two tabs that open at once only one may seed. */
function claimSeeding(uid: string): Promise<boolean> {
  return runTransaction(db, async (tx) => {
    const profile = await tx.read<UserProfile>(userPath(uid))
    if (!profile || profile.demoSeeded) return false
    tx.update(userPath(uid), { demoSeeded: true })
    return true
  })
}

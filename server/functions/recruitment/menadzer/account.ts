/*
 * Blocks or unblocks an adviser's login by setting `isBlocked` on his profile. The checks run from
 * the caller himself through office and role to the daily count, and only a request that passes
 * them all reaches the write and the audit entry after it.
 */
import { z } from 'zod'
import { msPerDay } from '@/core/time/days'
import { userPath } from '@/core/database/paths'
import type { UserProfile } from '@/core/records/user'
import { isSuperAdminEmail } from '@/core/people/roles'
import { addAuditEntry } from '../../../addAuditEntry'
import { say } from '../../../say'
import { Refusal } from '../../frame/Refusal'
import type { Call } from '../../frame/serverFunction'

export const accountSwitch = z.object({ akcja: z.enum(['wlacz', 'wylacz']), uid: z.string().min(1).max(200) })

/**
 * A profile without a role counts as 'Doradca'. A static account or a super admin's e-mail is
 * excluded even when the role fits.
 */
function isPlainAdviser({ role, isStatic, email }: UserProfile): boolean {
  return (role || 'Doradca') === 'Doradca' && !isStatic && !isSuperAdminEmail(email)
}

/** His clients stay in the office. The job `accountState` shuts the login and ends its sessions within this write. */
export async function switchAccount(call: Call<'signed-in', z.infer<typeof accountSwitch>>): Promise<void> {
  const { body, caller, documents, counters, settings } = call
  if (body.uid === caller.uid) throw new Refusal(400, say('sek.App.wylaczSiebie'), { blad: 'siebie' })

  const profile = await documents.find<UserProfile>(userPath(body.uid))
  // A missing profile and one from another office get the same refusal, so the answer does not
  // tell them apart.
  if (!profile || !(caller.isSuperAdmin || caller.manages(profile.orgId))) {
    throw new Refusal(403, say('server.noRight'), { blad: 'brak_uprawnien' })
  }
  if (!isPlainAdviser(profile)) throw new Refusal(403, say('sek.App.wylaczRola'), { blad: 'rola' })

  const rate = { limit: settings.LIMIT_ACCOUNTS_PER_DAY, windowMs: msPerDay }
  // Taken last, so that refused requests cost nothing. Both directions draw on one count for the
  // whole office.
  const { isAllowed, retryAfterSeconds } = await counters.take(['account-switches', profile.orgId], rate)
  if (!isAllowed) throw new Refusal(429, say('sek.App.wylaczLimit'), { blad: 'limit', retryAfterSeconds })

  const isBlocked = body.akcja === 'wylacz'
  await documents.update(userPath(body.uid), { isBlocked })
  await addAuditEntry(documents, caller, {
    type: isBlocked ? 'warning' : 'info',
    action: isBlocked ? 'KONTO_WYLACZONE' : 'KONTO_WLACZONE',
    details: `${isBlocked ? 'Wyłączono' : 'Włączono'} konto ${profile.email}.`,
    orgId: profile.orgId,
  })
}

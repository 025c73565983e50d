import { msPerDay } from '@/core/time/days'
import { toLowerTrimmed } from '@/core/contact/emails'
import { czyMenadzerBiura } from '@/core/people/roles'
import type { Caller } from '../access/caller'
import { addAuditEntry } from '../addAuditEntry'
import type { AccountContext } from './accountContext'
import { authRefusal, demandWithinLimit } from './authRefusal'
import { createAccount } from './logins'

/** A login for a colleague. Its maker writes the profile next, which the access rules allow only to him. */
export async function createLogin(
  context: AccountContext,
  caller: Caller,
  account: { email: string; password: string; name: string },
): Promise<string> {
  const { counters, documents, settings } = context
  if (caller.standing !== 'good' || !(caller.isSuperAdmin || mayAddAgents(caller))) {
    throw authRefusal('auth/operation-not-allowed')
  }
  if (!caller.isSuperAdmin) {
    // He would know the password. The help desk's address gets what every office writes to it, and one click of a
    // super administrator on a confirmation link would give him all.
    const reserved = [settings.SUPPORT_EMAIL, ...settings.SUPER_ADMIN_EMAILS].map(toLowerTrimmed)
    if (reserved.includes(toLowerTrimmed(account.email))) throw authRefusal('auth/email-already-in-use')
    const limit = settings.LIMIT_ACCOUNTS_PER_DAY
    demandWithinLimit(await counters.take(['new-accounts', caller.orgId], { limit, windowMs: msPerDay }))
  }

  const { uid, email } = await createAccount(context, { ...account, emailVerified: false, createdBy: caller.uid })
  await addAuditEntry(documents, caller, {
    type: 'info',
    action: 'KONTO_UTWORZONE',
    details: `Utworzono login ${email}.`,
  })
  return uid
}

/** Where the structure has taken the adding of agents to itself, it goes through the director. */
function mayAddAgents({ profile, organization }: Caller): boolean {
  return czyMenadzerBiura(profile?.role, profile?.orgId) && !organization?.politykaStruktury?.dodawanieAgentow
}

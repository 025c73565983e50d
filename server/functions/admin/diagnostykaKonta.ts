/*
 * Looks up an account by its email and names what may keep its user from working. The login comes
 * first, as its uid leads to the profile, and the profile's `orgId` leads to the office. The
 * account state and the counts need just the uid, so they are read together with the office.
 * Without a login the call is refused; without a profile it still answers, with that as a fault.
 */
import { z } from 'zod'
import { allOf, anyOf, where } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import {
  delegationsCollection,
  leadIndexCollection,
  leadsCollection,
  organizationPath,
  userPath,
} from '@/core/database/paths'
import { isRealOfficeId } from '@/core/people/roles'
import type { Organization } from '@/core/records/organization'
import type { UserProfile } from '@/core/records/user'
import { accountStatePath, type AccountState } from '../../accounts/session'
import { say } from '../../say'
import { Refusal } from '../frame/Refusal'
import { serverFunction } from '../frame/serverFunction'

/** Why somebody cannot work. It tells nothing of his clients but their number. */
export default serverFunction({
  caller: 'super-admin',
  body: z.object({ email: z.string().min(3).max(300) }),
  async handle({ body, documents, accounts }) {
    const login = await accounts.findByEmail(toLowerTrimmed(body.email))
    if (!login) throw new Refusal(400, say('sek.SuperAdminDashboard.nieMaKonta'))
    const { uid } = login
    const profile = await documents.find<UserProfile>(userPath(uid))
    // No profile gives an empty office id, so the checks below need no case for null.
    const orgId = profile?.orgId ?? ''
    const own = [where('agentUid', '==', uid)]
    const involved = anyOf(where('bossUid', '==', uid), where('assistantUid', '==', uid))
    const [office, state, leads, index, delegations] = await Promise.all([
      isRealOfficeId(orgId) ? documents.find<Organization>(organizationPath(orgId)) : null,
      documents.find<AccountState>(accountStatePath(uid)),
      documents.count([leadsCollection], own),
      documents.count([leadIndexCollection], own),
      documents.count([delegationsCollection], [allOf(involved, where('status', '==', 'active'))]),
    ])
    // Each is true when the fault is there, and only the names of the true ones are returned. With
    // 40 leads and 38 index entries, `indeksNiepelny` is reported. A suspension counts whether the
    // account state or the profile tells of it.
    const faults = {
      brakProfilu: !profile,
      kontoZawieszone: !!state?.disabled || !!profile?.isBlocked,
      brakBiura: isRealOfficeId(orgId) && !office,
      nieaktywowane: !!profile?.smsActivationCode && !profile.isLegacyVerified,
      brakTelefonu: !!profile && !profile.phone,
      adresInny: !!profile && toLowerTrimmed(profile.email) !== toLowerTrimmed(login.email),
      indeksNiepelny: index < leads,
    }
    return {
      konto: { uid, email: login.email },
      profil: profile && { name: profile.name, role: profile.role, orgId, createdAt: profile.createdAt ?? '' },
      biuro: office && { name: office.companyName || office.name, require2FA: !!office.require2FA },
      klienci: leads,
      delegacje: delegations,
      usterki: Object.entries(faults)
        .filter(([, isFound]) => isFound)
        .map(([name]) => name),
    }
  },
})

import { z } from 'zod'
import { organizationPath, privateUsersCollection, userPath } from '@/core/database/paths'
import type { Organization } from '@/core/records/organization'
import type { UserProfile } from '@/core/records/user'
import { soloOfficeId } from '@/core/people/roles'
import { drawSupportPin } from '@/core/people/supportPin'
import { nowIso } from '@/core/time/today'
import { newOfficeId } from '../../accounts/newOfficeId'
import { type AccountState, accountStatePath } from '../../accounts/session'
import { say } from '../../say'
import { Refusal } from '../frame/Refusal'
import { serverFunction } from '../frame/serverFunction'
import { activationMark, sendActivationCode } from './activationCodes'

const field = z.string().trim().max(200)

export default serverFunction({
  caller: 'signed-in',
  admits: ['no-profile'],
  refusesVisits: true,
  body: z.object({
    accountType: z.enum(['individual', 'agency']),
    name: field.min(1),
    companyName: field.default(''),
    phone: field.default(''),
    nip: field.default(''),
  }),
  async handle(call) {
    const { accountType, name, companyName, phone, nip } = call.body
    const { uid, email, session } = call.caller
    const hasOffice = accountType === 'agency'
    if (call.caller.profile) throw new Refusal(409, say('server.accounts.profileExists'))
    // Else a manager could make himself offices without end, each with limits of its own.
    if (hasOffice && (await call.documents.find<AccountState>(accountStatePath(uid)))?.createdBy) {
      throw new Refusal(403, say('server.accounts.loginMadeByOther'))
    }
    if (hasOffice && !companyName) throw new Refusal(400, say('server.accounts.officeNameNeeded'))

    // Sent first: when the SMS has surely not left, nothing is written and the form can be sent again.
    const needsActivation = !session.emailVerified && phone !== ''
    if (needsActivation) await sendActivationCode(call, uid, phone)

    const createdAt = nowIso()
    const orgId = hasOffice ? newOfficeId(companyName) : soloOfficeId(uid)
    const office: Organization = { name: companyName, companyName, nip, createdAt, status: 'active', ownerEmail: email }
    const profile: UserProfile = {
      name,
      email,
      role: hasOffice ? 'Manager Zespołu' : 'Doradca',
      orgId,
      createdAt,
      phone: phone || undefined,
      smsActivationCode: needsActivation ? activationMark : undefined,
    }
    await call.documents.batch((batch) => {
      if (hasOffice) batch.create(organizationPath(orgId), { ...office, id: orgId })
      batch.create(userPath(uid), profile)
      batch.set([privateUsersCollection, uid], { supportPin: drawSupportPin() }, { merge: true })
    })
    return { orgId }
  },
})

/*
 * Looks the address up among the logins, then reads the profile by the uid found there and returns
 * a few chosen fields of it.
 */
import { z } from 'zod'
import { userPath } from '@/core/database/paths'
import type { UserProfile } from '@/core/records/user'
import { serverFunction } from '../frame/serverFunction'
import { perHour } from '../frame/throttle'

/** Finds a person of any office, for an invitation. Only by the exact address. */
export default serverFunction({
  caller: 'signed-in',
  body: z.object({ email: z.string() }),
  throttle: perHour('LIMIT_USER_SEARCHES_PER_HOUR'),
  async handle({ body, accounts, documents }) {
    const login = await accounts.findByEmail(body.email)
    const profile = login && (await documents.find<UserProfile>(userPath(login.uid)))
    // An address without a login and a login without a profile get the same answer.
    if (!profile) return { found: false }
    const { name, role, orgId } = profile
    return { found: true, uid: login.uid, email: login.email, name, role, orgId }
  },
})

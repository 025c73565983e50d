import { czyMenadzerBiura, isSuperAdminEmail } from '@/core/people/roles'
import type { Root } from '../root'

export default ({ user }: Root) => isSuperAdminEmail(user.email) || czyMenadzerBiura(user.role, user.orgId)

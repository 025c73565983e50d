import { isSuperAdminEmail } from '@/core/people/roles'
import type { Root } from '../root'

export default ({ user }: Root) => isSuperAdminEmail(user.email) || user.role === 'Administrator Systemu'

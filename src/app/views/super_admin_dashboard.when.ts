import { isSuperAdminEmail } from '@/core/people/roles'
import type { Root } from '../root'

export default (root: Root) => isSuperAdminEmail(root.user.email)

import { isRealOfficeId } from '@/core/people/roles'
import type { Root } from '../../root'

export default (root: Root) => isRealOfficeId(root.userOrgId)

import { czyRolaMenadzera, isRealOfficeId } from '@/core/people/roles'
import type { Root } from '../root'

/** Managers get the summaries, and write none. */
export default ({ currentUserRole, userOrgId }: Root) =>
  isRealOfficeId(userOrgId) && !czyRolaMenadzera({ role: currentUserRole })

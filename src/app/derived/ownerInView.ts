import { toLowerTrimmed } from '@/core/contact/emails'
import { possibleOwners } from '@/core/leads/leadAccess'
import type { Root } from '../root'

type Deps = Pick<
  Root,
  'user' | 'actingAs' | 'widziCaleBiuro' | 'isActuallyAdminMode' | 'selectedAgentFilter' | 'allUsersDisplayList'
>

/**
 * Whose a client becomes who is entered in the portfolio or comes with a list: the adviser's for whom an assistant works, or
 * the agent's whose clients a manager has in view, as long as he can have any.
 */
export function ownerInView(root: Deps): { uid: string; email: string } {
  const { user, actingAs, selectedAgentFilter, allUsersDisplayList } = root
  if (actingAs) return { uid: actingAs.bossUid, email: actingAs.bossEmail }
  if (!root.widziCaleBiuro || !root.isActuallyAdminMode) return user
  return possibleOwners(allUsersDisplayList).find(({ email }) => toLowerTrimmed(email) === selectedAgentFilter) ?? user
}

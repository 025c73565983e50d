import { AdminPanelView } from '@/admin/AdminPanelView'
import { onEnterGhostMode } from '@/auth/security/enterSupportMode'
import { matches } from '@/core/database/query'
import { countedInOffice } from '@/core/leads/countedInOffice'
import { onDeleteUser } from '../handlers/accountHandlers'
import { onForceRefresh } from '../handlers/systemHandlers'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

const handlers = { onEnterGhostMode, onDeleteUser }

export default function AdminPanel({ root }: BinderProps) {
  const { user, allAccounts, allCompanies, leads, requestConfirm } = root
  const actions = useActions(root, handlers)

  return (
    <AdminPanelView
      user={user}
      people={allAccounts}
      offices={allCompanies}
      activeOrgId={user.orgId}
      clientCount={leads.filter((lead) => matches(countedInOffice(user.orgId), lead, lead.id)).length}
      onEnterGhostMode={actions.onEnterGhostMode}
      onForceRefresh={onForceRefresh}
      onDeleteUser={actions.onDeleteUser}
      requestConfirm={requestConfirm}
    />
  )
}

import { AdminPanelView } from '@/admin/AdminPanelView'
import { onEnterGhostMode } from '@/auth/security/enterSupportMode'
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
      clientCount={leads.filter(({ orgId }) => orgId === user.orgId).length}
      onEnterGhostMode={actions.onEnterGhostMode}
      onForceRefresh={onForceRefresh}
      onDeleteUser={actions.onDeleteUser}
      requestConfirm={requestConfirm}
    />
  )
}

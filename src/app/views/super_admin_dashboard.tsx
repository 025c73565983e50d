import { SuperAdminDashboard } from '@/admin/SuperAdminDashboard'
import { onEnterGhostMode } from '@/auth/security/enterSupportMode'
import { Skeleton } from '@/ui/Skeleton'
import { consoleBinders } from '../binders/binderTables'
import { guestPieces } from '../binders/guestPieces'
import { handleChangeUserRole, onDeleteUser } from '../handlers/accountHandlers'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

const handlers = { onEnterGhostMode, handleChangeUserRole, onDeleteUser }

export default function Console({ root }: BinderProps) {
  const { user, allAccounts, allCompanies, requestConfirm, handleViewChange, setChatRecipient, setIsChatOpen } = root
  const actions = useActions(root, handlers)

  return (
    <SuperAdminDashboard
      guests={guestPieces(consoleBinders, { root }, <Skeleton />)}
      user={user}
      people={allAccounts}
      offices={allCompanies}
      onWrite={(email) => {
        setChatRecipient(email)
        setIsChatOpen(true)
      }}
      onNewOffice={() => handleViewChange('user_management')}
      onEnterGhostMode={actions.onEnterGhostMode}
      onChangeRole={actions.handleChangeUserRole}
      onDeleteUser={actions.onDeleteUser}
      requestConfirm={requestConfirm}
      onExit={() => handleViewChange('dashboard')}
      onOpenPanel={() => handleViewChange('admin_panel')}
    />
  )
}

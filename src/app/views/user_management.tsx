import { organizationsCollection } from '@/core/paths'
import type { Organization } from '@/core/records/organization'
import { isSuperAdminEmail } from '@/core/roles'
import { handleRegisterUser } from '@/leads/registerUser'
import { UserManagementView } from '@/teams/UserManagementView'
import { useList } from '@/ui/useLive'
import {
  handleChangeUserRole,
  handleResetUserPassword,
  onDeleteUser,
  onToggleBlockUser,
} from '../handlers/accountHandlers'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

const handlers = { handleRegisterUser, handleChangeUserRole, handleResetUserPassword, onDeleteUser, onToggleBlockUser }

export default function UserManagement({ root }: BinderProps) {
  const { user, allUsersDisplayList, currentOrgData, requestConfirm } = root
  const actions = useActions(root, handlers)
  const offices = useList<Organization>(isSuperAdminEmail(user.email) ? [organizationsCollection] : null)

  return (
    <UserManagementView
      {...actions}
      user={user}
      orgData={currentOrgData}
      allUsersDisplayList={allUsersDisplayList}
      allCompanies={offices.records}
      requestConfirm={requestConfirm}
    />
  )
}

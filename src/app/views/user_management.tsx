import { handleRegisterUser } from '@/teams/users/registerUser'
import { UserManagementView } from '@/teams/UserManagementView'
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
  const { user, allUsersDisplayList, allCompanies, currentOrgData, requestConfirm } = root
  const actions = useActions(root, handlers)

  return (
    <UserManagementView
      {...actions}
      user={user}
      orgData={currentOrgData}
      allUsersDisplayList={allUsersDisplayList}
      offices={currentOrgData ? [...allCompanies, currentOrgData] : allCompanies}
      requestConfirm={requestConfirm}
    />
  )
}

import { SkrzynkaPaneluKlienta } from '@/referrers/clientPanel/SkrzynkaPaneluKlienta'
import type { BinderProps } from '../root'

export default function ZPanelu({ root }: BinderProps) {
  const { user, userOrgId, currentUserRole, isSuperAdmin, allUsersDisplayList, handleViewChange } = root
  return (
    <SkrzynkaPaneluKlienta
      user={user}
      userOrgId={userOrgId ?? ''}
      currentUserRole={currentUserRole}
      isSuperAdmin={isSuperAdmin}
      isOfficeShown={root.isActuallyAdminMode}
      coworkers={allUsersDisplayList}
      navigateToLead={root.navigateToLead}
      onPowrot={() => handleViewChange('dashboard')}
      requestConfirm={root.requestConfirm}
    />
  )
}

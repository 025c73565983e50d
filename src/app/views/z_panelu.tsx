import { toLowerTrimmed } from '@/core/contact/emails'
import { delegationsByBossEmail } from '@/core/people/delegationRules'
import { SkrzynkaPaneluKlienta } from '@/referrers/clientPanel/SkrzynkaPaneluKlienta'
import { openClientOfOffice } from '../handlers/managerPanel'
import type { BinderProps } from '../root'

export default function ZPanelu({ root }: BinderProps) {
  const { user, userOrgId, currentUserRole, isSuperAdmin, allUsersDisplayList, handleViewChange } = root

  function openClient(leadId: string, agentEmail: string) {
    const served = delegationsByBossEmail(root.servedBosses).get(toLowerTrimmed(agentEmail))
    if (served) void root.openLeadAsBoss(leadId, served)
    else openClientOfOffice(root, leadId)
  }

  return (
    <SkrzynkaPaneluKlienta
      user={user}
      userOrgId={userOrgId ?? ''}
      currentUserRole={currentUserRole}
      isSuperAdmin={isSuperAdmin}
      isOfficeShown={root.isActuallyAdminMode}
      coworkers={allUsersDisplayList}
      navigateToLead={openClient}
      onPowrot={() => handleViewChange('dashboard')}
      requestConfirm={root.requestConfirm}
    />
  )
}

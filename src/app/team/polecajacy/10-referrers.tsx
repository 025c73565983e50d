import { PolecajacyMenadzera } from '@/referrers/PolecajacyMenadzera'
import type { TeamBinderProps } from '../../root'

export default function Referrers({ root, team }: TeamBinderProps) {
  const { user, currentOrgData, crmUsers, requestConfirm } = root
  return (
    <PolecajacyMenadzera
      user={user}
      userOrgId={team.orgId}
      currentOrgData={currentOrgData}
      crmUsers={crmUsers}
      navigateToLead={root.navigateToLead}
      requestConfirm={requestConfirm}
    />
  )
}

import { LeadDistributionPanel } from '@/teams/users/LeadDistributionPanel'
import type { BinderProps } from '../../root'

export default function Distribution({ root }: BinderProps) {
  const { user, currentOrgData, allUsersDisplayList, setAiToast } = root
  return (
    <LeadDistributionPanel
      userOrgId={user.orgId}
      office={currentOrgData}
      people={allUsersDisplayList}
      setAiToast={setAiToast}
    />
  )
}

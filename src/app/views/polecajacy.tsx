import { WidokPolecajacych } from '@/referrers/WidokPolecajacych'
import type { BinderProps } from '../root'

export default function Polecajacy({ root }: BinderProps) {
  const { user, currentOrgData, getDisplayName, handleViewChange, navigateToLead, requestConfirm } = root
  return (
    <WidokPolecajacych
      user={user}
      currentOrgData={currentOrgData}
      onPowrot={() => handleViewChange('dashboard')}
      getDisplayName={getDisplayName}
      navigateToLead={navigateToLead}
      requestConfirm={requestConfirm}
    />
  )
}

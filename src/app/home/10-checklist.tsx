import { OnboardingChecklist } from '../guide/OnboardingChecklist'
import { hasUsedAi } from '../guide/usedAi'
import type { BinderProps } from '../root'

export default function Checklist({ root }: BinderProps) {
  const { user, leads, crmUsers, userOrgId } = root
  return (
    <OnboardingChecklist
      user={user}
      leads={leads}
      crmUsers={crmUsers}
      userOrgId={userOrgId}
      hasUsedAi={hasUsedAi(root)}
    />
  )
}

import { AgentEmailStudio } from '@/messaging/studio/AgentEmailStudio'
import type { BinderProps } from '../../root'

const ownersDailyLimit = 3000

export default function Studio({ root }: BinderProps) {
  const { user, currentLeads, requestConfirm, setAiToast } = root
  return (
    <AgentEmailStudio
      user={user}
      leads={currentLeads}
      dailyLimit={ownersDailyLimit}
      requestConfirm={requestConfirm}
      setAiToast={setAiToast}
    />
  )
}

import { AgentEmailStudio } from '@/messaging/studio/AgentEmailStudio'
import type { BinderProps } from '../root'

export default function EmailStudio({ root }: BinderProps) {
  const { user, currentLeads, requestConfirm, setAiToast } = root
  return <AgentEmailStudio user={user} leads={currentLeads} requestConfirm={requestConfirm} setAiToast={setAiToast} />
}

import { AgentEmailStudio } from '@/messaging/studio/AgentEmailStudio'
import type { BinderProps } from '../root'

export default function EmailStudio({ root }: BinderProps) {
  const { user, actingAs, currentLeads, ownLeads, requestConfirm, setAiToast } = root
  // The letters go out in her own name, whomever she serves.
  const leads = actingAs ? ownLeads : currentLeads
  return <AgentEmailStudio user={user} leads={leads} requestConfirm={requestConfirm} setAiToast={setAiToast} />
}

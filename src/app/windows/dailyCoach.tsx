import { coachKey } from '@/voice/advice/keptAdvice'
import { useAdvice } from '@/voice/advice/useAdvice'
import { DailyCoachPanel } from '@/voice/advice/DailyCoachPanel'
import { loadDailyCoach } from '@/voice/advice/loadDailyCoach'
import type { BinderProps } from '../root'

export default function DailyCoach({ root }: BinderProps) {
  const { user, ownLeads, navigateToLead, setIsDailyCoachOpen } = root
  const { advice, regenerate } = useAdvice(coachKey(user.uid), () => loadDailyCoach(ownLeads))

  return (
    <DailyCoachPanel
      leads={ownLeads}
      advice={advice}
      onRegenerate={regenerate}
      onLeadClick={(lead) => void navigateToLead(lead.id)}
      onClose={() => setIsDailyCoachOpen(false)}
    />
  )
}

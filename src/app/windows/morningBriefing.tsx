import { noteBriefingSeen } from '@/calendar/day/briefingDay'
import { isGoldenLead } from '@/calendar/day/isGoldenLead'
import { MorningBriefing } from '@/calendar/day/MorningBriefing'
import { useUrgentRequests } from '@/secretariat/useUrgentRequests'
import { useDayActions } from '../handlers/useDayActions'
import { askToNotify } from '../reminders/browserNotifications'
import type { BinderProps } from '../root'

export default function Briefing({ root }: BinderProps) {
  const { user, currentLeads, taskPlan, setBriefingDismissed } = root
  const actionsFor = useDayActions(root)
  const { urgent, summary } = useUrgentRequests(user.uid)

  function dismiss() {
    setBriefingDismissed(true)
    noteBriefingSeen()
    askToNotify()
  }

  return (
    <MorningBriefing
      plan={taskPlan}
      actionsFor={actionsFor}
      goldenLeads={currentLeads.filter(isGoldenLead)}
      agentName={user.name}
      urgent={urgent.length > 0 ? summary(urgent.length) : undefined}
      onDismiss={dismiss}
    />
  )
}

import { noteBriefingSeen } from '@/calendar/day/briefingDay'
import { isGoldenLead } from '@/calendar/day/isGoldenLead'
import { MorningBriefing } from '@/calendar/day/MorningBriefing'
import { useDayActions } from '../handlers/useDayActions'
import { askToNotify } from '../reminders/browserNotifications'
import type { BinderProps } from '../root'

export default function Briefing({ root }: BinderProps) {
  const { user, currentLeads, taskPlan, setBriefingDismissed } = root
  const actionsFor = useDayActions(root)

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
      onDismiss={dismiss}
    />
  )
}

import { noteBriefingSeen } from '@/calendar/day/briefingDay'
import { isGoldenLead } from '@/calendar/day/isGoldenLead'
import { MorningBriefing } from '@/calendar/day/MorningBriefing'
import { useUrgentRequests } from '@/secretariat/useUrgentRequests'
import { useFreeMoment } from '../derived/freeScreen'
import { useDayActions } from '../handlers/useDayActions'
import { askToNotify } from '../reminders/browserNotifications'
import { useHardDeadlines } from '@/secretariat/officeLists'
import { warsawToday } from '@/core/time/today'
import { useText } from '@/ui/useText'
import type { BinderProps } from '../root'

export default function Briefing({ root }: BinderProps) {
  const { user, currentLeads, taskPlan, setBriefingDismissed } = root
  const actionsFor = useDayActions(root)
  const { urgent, summary } = useUrgentRequests(user.uid)
  const deadlines = useDueDeadlines(user.uid)
  const hasFreeMoment = useFreeMoment(root)
  if (!hasFreeMoment) return null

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
      urgent={[urgent.length > 0 && summary(urgent.length), deadlines].filter(Boolean).join('. ') || undefined}
      onDismiss={dismiss}
    />
  )
}

/** Those of today and those that nobody has kept, such as an insurer's overdue payment, in words. */
function useDueDeadlines(ownerUid: string): string {
  const { t } = useText('briefing')
  const today = warsawToday()
  const due = useHardDeadlines({ ownerUid })
    .records.filter(({ status, date }) => status === 'active' && date <= today)
    .toSorted((a, b) => a.date.localeCompare(b.date))
  if (due.length === 0) return ''
  const [{ title, leadName }] = due
  const client = title.includes(leadName) ? '' : leadName
  return t('deadlinesDue', { ile: due.length, co: [title, client].filter(Boolean).join(' · ') })
}

import { Bell, CalendarClock, Check, CircleAlert } from 'lucide-react'
import { hasPassed, meetingTimestamp } from '@/core/leads/leadMeetings'
import { meetingTypeLabel } from '@/core/leads/leadVocabulary'
import type { LeadMeeting } from '@/core/records/lead'
import { intlLocale } from '@/core/texts/text'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { classes } from '@/ui/classes'
import { Dot } from '@/ui/Dot'
import { useNow } from '@/ui/useNow'
import { useText } from '@/ui/useText'
import type { CardProps } from '../cardProps'
import { reminderText } from './reminderText'
import { taskActions } from './taskActions'
import { nextStepOf, taskNotes } from './taskRules'

const furtherShown = 2

const looks = {
  overdue: {
    icon: CircleAlert,
    titleKey: 'leadRow.badgeUrgent',
    frame: 'border-danger bg-danger-soft',
    text: 'text-danger-text',
  },
  planned: {
    icon: CalendarClock,
    titleKey: 'leadRow.badgePlanned',
    frame: 'border-success bg-success-soft',
    text: 'text-success-text',
  },
}

/** The one task that matters now, with the next two hanging from it. */
export function NextStep({ card, onShowPlanner }: { card: CardProps; onShowPlanner: () => void }) {
  const { t } = useText()
  const now = useNow(60_000)
  const { user, isAdminView, selectedAgentFilter } = card.viewer
  const step = nextStepOf(card.lead, { email: user.email, isActuallyAdminMode: isAdminView, selectedAgentFilter }, now)
  if (!step) return null

  const { next, isOverdue, further } = step
  const look = isOverdue ? looks.overdue : looks.planned
  const { complete, manage } = taskActions(card, next)

  return (
    <div className="mb-5">
      <div className={classes('flex flex-col gap-1.5 rounded-lg border px-3.5 py-3', look.frame)}>
        <div className="flex flex-wrap items-center gap-x-2 gap-y-1.5">
          <strong className={classes('flex items-center gap-1.5 text-xs font-semibold', look.text)}>
            <look.icon />
            {t(look.titleKey)}
          </strong>
          <span className="date grow">
            {next.date} @ {next.time || t('tasks.allDay')}
          </span>
          {next.time && (
            <Badge icon={Bell} className={classes('bg-surface!', isOverdue && 'text-danger-text!')}>
              {reminderText(next, t, now).replace(/^🔔\s*/u, '')}
            </Badge>
          )}
        </div>
        <div className="flex flex-wrap items-center gap-2">
          <p className="min-w-0 flex-1 wrap-anywhere whitespace-pre-line narrow:basis-full">
            {taskNotes(next) || t('leadCard.noDescription')}
          </p>
          {card.viewer.mayPlan && (
            <Button size="sm" icon={Check} onClick={complete}>
              {t('leadCard.done')}
            </Button>
          )}
          <Button size="sm" variant="ghost" onClick={manage}>
            {t('leadCard.manage')}
          </Button>
        </div>
      </div>

      <div className="ml-5 border-l border-line-strong pt-1 pl-1.5 empty:hidden">
        {further.slice(0, furtherShown).map((task) => (
          <FurtherTask
            key={task.id}
            task={task}
            isLate={hasPassed(task, now)}
            onOpen={taskActions(card, task).manage}
          />
        ))}
        {further.length > furtherShown && (
          <button type="button" className="link px-2 py-1 text-sm touch:min-h-11" onClick={onShowPlanner}>
            {t('leadCard.morePlanned', { count: further.length - furtherShown })}
          </button>
        )}
      </div>
    </div>
  )
}

function FurtherTask({ task, isLate, onOpen }: { task: LeadMeeting; isLate: boolean; onOpen: () => void }) {
  const { t } = useText()
  const notes = taskNotes(task)

  return (
    <button
      type="button"
      onClick={onOpen}
      className="flex min-h-8 w-full items-center gap-x-2 rounded-md px-2 text-left text-sm transition-colors hover:bg-fill narrow:flex-wrap narrow:py-1.5"
    >
      <Dot tone={isLate ? 'danger' : 'success'} />
      <span className={classes('num flex-none', isLate ? 'font-medium text-danger-text' : 'text-soft')}>
        {shortDay(task)} · {task.time || t('tasks.allDay')}
      </span>
      <span className="min-w-0 truncate text-muted narrow:basis-full narrow:pl-4">
        <b className="font-medium text-text">
          {task.topic ? meetingTypeLabel(task.topic, t) : t('leadCard.noDescription')}
        </b>
        {notes && ` · ${notes}`}
      </span>
    </button>
  )
}

function shortDay({ date }: LeadMeeting): string | undefined {
  const day = meetingTimestamp({ date })
  if (!Number.isFinite(day)) return date
  return new Date(day).toLocaleDateString(intlLocale(), { weekday: 'short', day: 'numeric', month: 'short' })
}

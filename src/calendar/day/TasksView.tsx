import { TriangleAlert } from 'lucide-react'
import { type ActionsFor, dayItemKey } from '@/core/time/dayItems'
import type { CalendarItem, DayPlan } from '@/core/records/calendar'
import { withColon } from '@/core/texts/text'
import { localDateKey } from '@/core/time/today'
import { Badge } from '@/ui/Badge'
import { Card } from '@/ui/Card'
import { IconTile } from '@/ui/IconTile'
import { InPortions } from '@/ui/InPortions'
import { Page } from '@/ui/Page'
import { PageSection } from '@/ui/PageSection'
import { useNow } from '@/ui/useNow'
import { useText } from '@/ui/useText'
import { WindowedList } from '@/ui/WindowedList'
import { followingDays } from './followingDays'
import { FollowingRow } from './FollowingRow'
import { TaskCard } from './TaskCard'
import { TodayPlan } from './TodayPlan'

interface Props {
  email: string
  plan: DayPlan
  getAllMeetings: readonly CalendarItem[]
  voiceTasks: readonly CalendarItem[]
  actionsFor: ActionsFor
  isActuallyAdminMode: boolean
  viewAllCalendars: boolean
  getDisplayName: (email: string | undefined) => string
}

const columns = '@3xl/area:grid-cols-2'

/** The task centre: what is overdue, today's plan, and the following days. */
export function TasksView(props: Props) {
  const { email, plan, getAllMeetings: meetings, voiceTasks, actionsFor, isActuallyAdminMode } = props
  const { viewAllCalendars, getDisplayName } = props
  const { t } = useText('tasks')
  const today = localDateKey(useNow())
  const following = followingDays({ meetings, voiceTasks, email, isActuallyAdminMode }, today)
  const words = { noTopic: t('defaultTask'), noNote: t('noNote'), remove: t('delete') }
  const propsOf = (item: CalendarItem) => ({
    item,
    owner: isActuallyAdminMode || viewAllCalendars ? getDisplayName(item.user) : undefined,
    ...actionsFor(item),
  })

  return (
    <Page title={t('centerTitle')} text={t('centerSubtitle')}>
      {plan.overdue.length > 0 && (
        <PageSection
          title={t('overdueSection')}
          badge={
            <Badge tone="danger" className="num">
              {withColon(t('overdueCount'))} {plan.overdue.length}
            </Badge>
          }
        >
          <ul aria-label={t('overdueSection')} className={`grid gap-3 ${columns}`}>
            <InPortions items={plan.overdue}>
              {(item) => (
                <TaskCard
                  key={dayItemKey(item)}
                  {...propsOf(item)}
                  tile={<IconTile icon={TriangleAlert} tone="danger" />}
                  when={
                    <span className="text-danger-text">
                      {t('deadlinePassed')} {item.date} {item.time}
                    </span>
                  }
                  words={{ ...words, noNote: t('overdueDefault') }}
                  className="border-danger/30"
                />
              )}
            </InPortions>
          </ul>
        </PageSection>
      )}

      <TodayPlan items={plan.today} countWord={t('tasksCount')} columns={columns}>
        {(item) => (
          <TaskCard
            key={dayItemKey(item)}
            {...propsOf(item)}
            when={item.time ? `${t('todayAt')} ${item.time}` : t('allDay')}
            words={words}
          />
        )}
      </TodayPlan>

      {following.length > 0 && (
        <PageSection title={t('upcomingDays')}>
          <Card flush aria-label={t('upcomingDays')}>
            <WindowedList items={following} itemKey={dayItemKey} className="-mb-px">
              {(item) => <FollowingRow {...propsOf(item)} />}
            </WindowedList>
          </Card>
        </PageSection>
      )}
    </Page>
  )
}

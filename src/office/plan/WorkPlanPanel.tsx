import { Plus, Target, TriangleAlert } from 'lucide-react'
import { useMemo, useState } from 'react'
import type { RequestConfirm } from '@/ui/confirmRequest'
import type { Stored } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { delegationsCollection } from '@/core/database/paths'
import { isDelegationActive } from '@/core/people/delegationRules'
import { nazwaLubEmail, peopleToChoose, personLabel, withoutSwitchedOff } from '@/core/people/people'
import { adminRoles } from '@/core/people/roles'
import type { Lead } from '@/core/records/lead'
import type { Delegation, OfficeTask } from '@/core/records/secretariat'
import type { Coworker } from '@/core/records/user'
import { goalPeriodRange } from '@/core/time/periods'
import { localDateKey } from '@/core/time/today'
import { where } from '@/platform/database'
import type { OfficePerson } from '@/secretariat/delegations'
import { ListOutcome } from '@/secretariat/ListOutcome'
import { useOfficeDocuments, useOfficeGoals } from '@/secretariat/officeLists'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { Segments } from '@/ui/Segments'
import { useList } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import type { BoardUser } from '../board/boardDocument'
import { DevBoard } from '../board/DevBoard'
import { GoalCard } from './GoalCard'
import { GoalForm, type GoalPerson } from './GoalForm'
import { useGoalProgress } from './useGoalProgress'

interface Props {
  user: OfficePerson & BoardUser
  orgId: string
  leads?: readonly Lead[]
  tasks?: readonly Stored<OfficeTask>[]
  coworkers?: readonly Coworker[]
  requestConfirm: RequestConfirm
}

const nothing: never[] = []

/** What is to be done by the end of the week or month, whether it keeps pace, and the team's board. */
export function WorkPlanPanel(props: Props) {
  const { user, orgId, leads = nothing, tasks = nothing, coworkers = nothing, requestConfirm } = props
  const { t } = useText('sek.WorkPlanPanel')
  const [period, setPeriod] = useState<'week' | 'month'>('week')
  const [isAdding, setAdding] = useState(false)
  const list = useOfficeGoals(orgId)
  const documents = useOfficeDocuments(orgId)
  const others = useOthers(user, coworkers)
  const { from, to } = goalPeriodRange(period)
  const goals = useMemo(
    () =>
      list.records
        .filter((goal) => goal.to >= from && goal.from <= to)
        .toSorted(
          (a, b) =>
            a.to.localeCompare(b.to) || (a.personName || a.personEmail).localeCompare(b.personName || b.personEmail),
        ),
    [list.records, from, to],
  )
  const progress = useGoalProgress(goals, { viewer: user, leads, documents: documents.records }, tasks)

  return (
    <div className="flex flex-col gap-3">
      <Card
        flush
        icon={Target}
        title={t('planPracy')}
        text={`${t('coMaBycZrobioneDoKonca')} ${from} — ${to}`}
        actions={
          <>
            <Segments
              label={t('okres')}
              options={[
                { value: 'week', label: t('tenTydzien') },
                { value: 'month', label: t('tenMiesiac') },
              ]}
              value={period}
              onChange={setPeriod}
            />
            <Button variant="primary" icon={Plus} onClick={() => setAdding(true)}>
              {t('nowyCel')}
            </Button>
          </>
        }
      >
        <ListOutcome of={list}>
          {goals.length === 0 && (
            <EmptyState
              icon={Target}
              title={t('brakCelowNaTenOkres')}
              text={t('celBezLiczbyITerminuJest')}
              className="border-t"
            />
          )}
          <ul>
            {goals.map((goal) => (
              <GoalCard key={goal.id} goal={goal} current={progress.get(goal.id)} />
            ))}
          </ul>
        </ListOutcome>
      </Card>
      <DevBoard user={user} coworkers={coworkers} requestConfirm={requestConfirm} />
      <DueTasks tasks={tasks} from={from} to={to} />
      {isAdding && <GoalForm user={user} orgId={orgId} others={others} onClose={() => setAdding(false)} />}
    </div>
  )
}

/** A manager sets goals for the whole office, anybody else for his assistants. */
function useOthers(user: OfficePerson & BoardUser, coworkers: readonly Coworker[]): GoalPerson[] {
  const managesAll = adminRoles.includes(user.role ?? '')
  const grants = useList<Delegation>(managesAll ? null : [delegationsCollection], [
    where('bossUid', '==', user.uid),
  ]).records
  const people: GoalPerson[] = managesAll
    ? peopleToChoose(coworkers).map((one) => ({ uid: one.uid, email: one.email, name: nazwaLubEmail(one) }))
    : withoutSwitchedOff(grants, coworkers, ({ assistantUid }) => assistantUid)
        .filter((grant) => isDelegationActive(grant))
        .map(({ assistantUid, assistantEmail, assistantName }) => ({
          uid: assistantUid,
          email: assistantEmail,
          name: assistantName || assistantEmail,
        }))
  const byEmail = new Map(people.map((person) => [toLowerTrimmed(person.email), person]))
  byEmail.delete(toLowerTrimmed(user.email))
  byEmail.delete('')
  return [...byEmail.values()]
}

function DueTasks({ tasks, from, to }: { tasks: readonly Stored<OfficeTask>[]; from: string; to: string }) {
  const { t } = useText('sek.WorkPlanPanel')
  const today = localDateKey()
  const due = tasks
    .flatMap((task) => (task.status === 'open' && task.dueDate ? { ...task, dueDate: task.dueDate } : []))
    .filter(({ dueDate }) => dueDate >= from && dueDate <= to)
    .toSorted((a, b) => a.dueDate.localeCompare(b.dueDate))

  return (
    <Card title={`${t('zleceniaZTerminemWTymOkresie')}${due.length})`}>
      {due.length === 0 && <p className="text-sm text-muted">{t('nicNieMaTerminuWTym')}</p>}
      <ul className="flex flex-col gap-2">
        {due.map(({ id, title, bossName, bossEmail, leadName, dueDate }) => (
          <li key={id} className="flex items-start gap-3">
            <div className="min-w-0 flex-1">
              <p className="wrap-anywhere">{title}</p>
              <p className="caption">{[bossName || personLabel(bossEmail), leadName].filter(Boolean).join(' • ')}</p>
            </div>
            <span
              className={
                dueDate < today ? 'num flex items-center gap-1 font-semibold text-danger-text' : 'num text-muted'
              }
            >
              {dueDate < today && <TriangleAlert size={14} />}
              {dueDate}
            </span>
          </li>
        ))}
      </ul>
    </Card>
  )
}

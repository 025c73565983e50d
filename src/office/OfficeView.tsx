import { CalendarOff, Headset, Inbox, Plus } from 'lucide-react'
import { type ReactNode, Suspense, useState } from 'react'
import type { RequestConfirm } from '@/ui/confirmRequest'
import type { Stored } from '@/core/database/documents'
import { allowsScope } from '@/core/people/delegationRules'
import { withoutSwitchedOff } from '@/core/people/people'
import type { Lead } from '@/core/records/lead'
import type { Delegation } from '@/core/records/secretariat'
import type { Coworker } from '@/core/records/user'
import type { TakenTerm } from '@/leads/meetings/takenTerms'
import type { OfficePerson } from '@/secretariat/delegations'
import { countToChase } from '@/secretariat/officeDocuments'
import { useOfficeDocuments, useOrderedTasks, useSecretariatRequests } from '@/secretariat/officeLists'
import { AssignTaskModal } from '@/secretariat/tasks/AssignTaskModal'
import { useWriting } from '@/secretariat/useWriting'
import { Button } from '@/ui/Button'
import { EmptyState } from '@/ui/EmptyState'
import { InPortions } from '@/ui/InPortions'
import { lazyPart } from '@/ui/lazyPart'
import { LoadFailed } from '@/ui/LoadFailed'
import { Loading } from '@/ui/Loading'
import { Page } from '@/ui/Page'
import { SearchInput } from '@/ui/SearchInput'
import { StatGroup } from '@/ui/StatGroup'
import { StatTile } from '@/ui/StatTile'
import { Switch } from '@/ui/Switch'
import { Tabs } from '@/ui/Tabs'
import { useText } from '@/ui/useText'
import { AbsenceModal } from './absences/AbsenceModal'
import type { BoardUser } from './board/boardDocument'
import { obstacleTo } from './calendar/obstacleTo'
import { averageDelay, foundMatters } from './overview/officeMatters'
import { PastRequest } from './overview/PastRequest'
import { PastTask } from './overview/PastTask'

const DeadlinesPanel = lazyPart(async () => (await import('./deadlines/DeadlinesPanel')).DeadlinesPanel)

const OwnPolls = lazyPart(async () => (await import('./polls/OwnPolls')).OwnPolls)
const RecurringPanel = lazyPart(async () => (await import('./recurring/RecurringPanel')).RecurringPanel)
const OfficeJournal = lazyPart(async () => (await import('./journal/OfficeJournal')).OfficeJournal)
const OfficeValueReport = lazyPart(async () => (await import('./value/OfficeValueReport')).OfficeValueReport)
const KnowledgePanel = lazyPart(async () => (await import('./knowledge/KnowledgePanel')).KnowledgePanel)
const DocumentsPanel = lazyPart(async () => (await import('./documents/DocumentsPanel')).DocumentsPanel)
const WorkPlanPanel = lazyPart(async () => (await import('./plan/WorkPlanPanel')).WorkPlanPanel)

export type OfficeTab =
  | 'requests'
  | 'tasks'
  | 'deadlines'
  | 'recurring'
  | 'journal'
  | 'value'
  | 'knowledge'
  | 'docs'
  | 'plan'

interface Props {
  /** A notification leads to one of them. */
  tab: OfficeTab
  onTab: (tab: OfficeTab) => void
  user: OfficePerson & BoardUser
  orgId: string
  /** His active delegations. */
  assistants: readonly Stored<Delegation>[]
  leads: readonly Lead[]
  coworkers: readonly Coworker[]
  takenTime: readonly TakenTerm[]
  onOpenLead: (leadId: string) => void
  /** Leads to where he answers it. */
  onAnswer: (requestId: string) => void
  requestConfirm: RequestConfirm
}

/** The adviser's side of his secretariat, closed matters included. */
export function OfficeView(props: Props) {
  const { tab, onTab, user, orgId, assistants, leads, coworkers, takenTime, onOpenLead } = props
  const { onAnswer, requestConfirm } = props
  const { t } = useText('office')
  const { t: general } = useText()
  const requests = useSecretariatRequests({ bossUid: user.uid })
  const tasks = useOrderedTasks(user.uid)
  /** Who can be given something to do. */
  const present = withoutSwitchedOff(assistants, coworkers, ({ assistantUid }) => assistantUid)
  const ownDocuments = useOfficeDocuments(orgId, { ownerUid: user.uid })
  const toChase = countToChase(ownDocuments.records)
  const { writing, write } = useWriting('[Biuro]')
  const [search, setSearch] = useState('')
  const [onlyOpen, setOnlyOpen] = useState(false)
  const [isOrdering, setOrdering] = useState(false)
  const [isLeaving, setLeaving] = useState(false)

  const deadlines = () => (
    <>
      <DeadlinesPanel
        user={user}
        orgId={orgId}
        leads={leads}
        owners={[user]}
        coworkers={coworkers}
        onOpenLead={onOpenLead}
      />
      {!present.some((assistant) => allowsScope(assistant, 'calendar')) && (
        <OwnPolls
          user={user}
          orgId={orgId}
          leads={leads}
          obstacleFor={(owner, planned) => obstacleTo({ user, bosses: [], coworkers, takenTime }, owner, planned)}
        />
      )}
    </>
  )
  const docs = () => <DocumentsPanel user={user} orgId={orgId} leads={leads} forOwnerUid={user.uid} />

  if (assistants.length === 0) {
    return (
      <Page title={t('title')}>
        <Suspense fallback={<Loading />}>
          {deadlines()}
          {(ownDocuments.error || ownDocuments.records.length > 0) && docs()}
        </Suspense>
        <EmptyState icon={Headset} title={t('noAssistant')} text={t('noAssistantHint')} className="panel" />
      </Page>
    )
  }

  const filter = { search, onlyOpen }
  const foundRequests = foundMatters(requests.records, filter, (one) => [
    one.question,
    one.leadName,
    one.answer,
    one.assistantName,
  ])
  const foundTasks = foundMatters(tasks.records, filter, (one) => [
    one.title,
    one.details,
    one.leadName,
    one.doneNote,
    one.assistantName,
  ])
  const toDecide = requests.records.filter(({ status }) => status === 'open').length
  const inProgress = tasks.records.filter(({ status }) => status === 'open').length
  const nothing = (otherwise: string) => (search.trim() ? t('nothingFound') : otherwise)

  const panels: Record<OfficeTab, () => ReactNode> = {
    requests: () => (
      <Matters list={requests} isEmpty={foundRequests.length === 0} empty={nothing(t('noRequests'))}>
        <InPortions items={foundRequests}>
          {(request) => (
            <PastRequest key={request.id} request={request} user={user} onAnswer={() => onAnswer(request.id)} />
          )}
        </InPortions>
      </Matters>
    ),
    tasks: () => (
      <Matters list={tasks} isEmpty={foundTasks.length === 0} empty={nothing(t('noTasks'))}>
        <InPortions items={foundTasks}>
          {(task) => <PastTask key={task.id} task={task} user={user} isBusy={writing === task.id} write={write} />}
        </InPortions>
      </Matters>
    ),
    deadlines,
    recurring: () => <RecurringPanel user={user} orgId={orgId} assistants={present} />,
    journal: () => <OfficeJournal user={user} orgId={orgId} coworkers={coworkers} leads={leads} />,
    value: () => <OfficeValueReport user={user} orgId={orgId} />,
    knowledge: () => <KnowledgePanel user={user} orgId={orgId} />,
    docs,
    plan: () => (
      <WorkPlanPanel
        user={user}
        orgId={orgId}
        leads={leads}
        tasks={tasks.records}
        coworkers={coworkers}
        requestConfirm={requestConfirm}
      />
    ),
  }

  return (
    <Page
      title={t('title')}
      text={t('subtitle')}
      actions={
        <>
          <Button
            compact
            icon={CalendarOff}
            variant="ghost"
            title={general('secretariat.absenceHint')}
            onClick={() => setLeaving(true)}
          >
            {general('secretariat.absence')}
          </Button>
          <Button variant="primary" icon={Plus} onClick={() => setOrdering(true)}>
            {t('assign')}
          </Button>
        </>
      }
    >
      <StatGroup>
        <StatTile label={t('toDecide')} value={toDecide} tone={toDecide > 0 ? 'warning' : 'neutral'} />
        <StatTile label={t('inProgress')} value={inProgress} />
        <StatTile label={t('myAvg')} value={<span className="text-md">{averageDelay(requests.records)}</span>} />
        <StatTile
          label={t('team')}
          value={
            <span className="text-md">
              {present.map(({ assistantName, assistantEmail }) => assistantName || assistantEmail).join(', ') || '—'}
            </span>
          }
        />
      </StatGroup>
      <Tabs
        label={t('title')}
        options={[
          { value: 'requests', label: t('tabRequests'), count: toDecide },
          { value: 'tasks', label: t('tabTasks'), count: inProgress },
          { value: 'deadlines', label: t('tabDeadlines') },
          { value: 'recurring', label: t('tabRecurring') },
          { value: 'journal', label: t('tabJournal') },
          { value: 'value', label: t('tabValue') },
          { value: 'knowledge', label: t('tabKnowledge') },
          { value: 'docs', label: t('tabDocs'), count: toChase },
          { value: 'plan', label: t('tabPlan') },
        ]}
        value={tab}
        onChange={onTab}
      >
        {(tab === 'requests' || tab === 'tasks') && (
          <div className="mb-3 flex flex-wrap items-center gap-3">
            <SearchInput className="flex-1 basis-56" placeholder={t('search')} value={search} onChange={setSearch} />
            <Switch label={t('onlyOpen')} checked={onlyOpen} onChange={setOnlyOpen} />
          </div>
        )}
        <Suspense fallback={<Loading />}>{panels[tab]()}</Suspense>
      </Tabs>
      {isLeaving && <AbsenceModal user={user} orgId={orgId} coworkers={coworkers} onClose={() => setLeaving(false)} />}
      {isOrdering && (
        <AssignTaskModal
          user={user}
          orgId={orgId}
          assistants={present}
          leads={leads}
          onClose={() => setOrdering(false)}
        />
      )}
    </Page>
  )
}

interface MattersProps {
  list: { loading: boolean; error: unknown }
  isEmpty: boolean
  empty: string
  children: ReactNode
}

function Matters({ list, isEmpty, empty, children }: MattersProps) {
  if (list.error) return <LoadFailed className="panel" />
  if (list.loading) return <Loading />
  if (isEmpty) return <EmptyState icon={Inbox} title={empty} className="panel" />
  return <ul className="panel overflow-clip *:first:border-t-0">{children}</ul>
}

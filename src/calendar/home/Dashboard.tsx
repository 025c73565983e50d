/*
 * Lays out the home screen from props and holds no state of its own. `Dashboard` settles the
 * headings and the overdue strip, and shows a skeleton until the leads are complete; then
 * `Summary` derives the figures from the same props. Tiles and links change the screen through
 * `handleViewChange`, while the overdue strip and the task cards get their actions through
 * `actionsFor`. Overdue items and today's tasks come from one `plan`, so the task list and its
 * tile count the same items.
 */
import type { ReactNode } from 'react'
import { withColon } from '@/core/texts/text'
import { type ActionsFor, dayItemKey } from '@/core/time/dayItems'
import { toLowerTrimmed } from '@/core/contact/emails'
import { getFirstName } from '@/core/people/people'
import type { CalendarItem, DayPlan } from '@/core/records/calendar'
import type { Lead } from '@/core/records/lead'
import type { Organization } from '@/core/records/organization'
import type { SessionUser } from '@/core/records/user'
import { getEffectiveFinancialPreferences } from '@/core/people/structurePolicy'
import type { ChangeView } from '@/core/views'
import { isCountedClient } from '@/core/leads/leadVocabulary'
import type { SaleFilter } from '@/reports/statistics'
import { classes } from '@/ui/classes'
import { FoldedPanels } from '@/ui/FoldedPanel'
import { Page } from '@/ui/Page'
import { Skeleton } from '@/ui/Skeleton'
import { StatGroup } from '@/ui/StatGroup'
import { StatTile } from '@/ui/StatTile'
import { useText } from '@/ui/useText'
import { TaskCard } from '../day/TaskCard'
import { TodayPlan } from '../day/TodayPlan'
import { ClientPanelStrip } from './ClientPanelStrip'
import { MoneyFigures } from './MoneyFigures'
import { NewestClients } from './NewestClients'
import { OverdueStrip } from './OverdueStrip'
import { Pipeline, type PipelineStage } from './Pipeline'

interface Props {
  user: SessionUser
  orgData: Organization | null
  /** Not all leads have come yet: the figures would be a lie. */
  isLoading: boolean
  /**
   * May still hold deleted leads; `Summary` drops them before it counts.
   */
  currentLeads: readonly Lead[]
  buyers: readonly Lead[]
  isShownSale: SaleFilter
  getPipelineData: readonly PipelineStage[]
  /**
   * May hold completed items and samples, which the tile of planned contacts leaves out.
   */
  getAllMeetings: readonly CalendarItem[]
  plan: DayPlan
  actionsFor: ActionsFor
  /** For an assistant without the finance scope. */
  hidesAmounts: boolean
  panelKlientaWlaczony: boolean
  /** The inbox holds the requests of the clients shown here: an assistant's isn't her adviser's. */
  hasRequests: boolean
  /**
   * Either 'all' or an agent's address. Here it changes only headings; it filters no leads.
   */
  selectedAgentFilter: string
  isActuallyAdminMode: boolean
  getDisplayName: (email: string | undefined) => string
  handleViewChange: ChangeView
  navigateToLead: (leadId: string) => unknown
  onShowStatus: (status: string) => void
  /** Panels of other subsystems, which stand at the top. */
  children?: ReactNode
}

/** The home screen: what is overdue, how the month stands, and what is planned for today. */
export function Dashboard({ children, ...props }: Props) {
  const { user, isLoading, plan, actionsFor, selectedAgentFilter, isActuallyAdminMode, getDisplayName } = props
  const { t } = useText('dashboard')
  const firstNameOf = (email: string | undefined) => getFirstName(getDisplayName(email))
  // An admin gets the owner's first name on each overdue item, other users only on their own, and
  // undefined for the rest. `user.email` is compared as it stands, so it must already be in lower
  // case.
  const overdueOwner = (item: CalendarItem) =>
    isActuallyAdminMode || toLowerTrimmed(item.user) === user.email ? firstNameOf(item.user) : undefined
  const welcome = isActuallyAdminMode ? t('welcomeAdmin') : t('welcomeUser')
  // Title and subtitle are chosen as a pair, so that they can't speak of different people: with
  // 'all' the signed-in user is greeted by first name, otherwise the chosen agent's full display
  // name heads the results.
  const [title, subtitle] =
    selectedAgentFilter === 'all'
      ? [`${t('welcomeHello')}, ${firstNameOf(user.email)}!`, welcome]
      : [`${withColon(t('agentResults'))} ${getDisplayName(selectedAgentFilter)}`, t('agentAnalysis')]

  // The panels passed as children show at once, even during loading. The overdue strip and
  // `Summary` wait, and as `Summary` isn't mounted before then, no sum is worked out from half the
  // leads.
  return (
    <Page>
      <FoldedPanels>{children}</FoldedPanels>
      {!isLoading && <OverdueStrip items={plan.overdue} actionsFor={actionsFor} ownerOf={overdueOwner} />}
      <header className="mb-1 flex flex-wrap items-baseline gap-x-3 narrow:px-1 [:not(:empty)+&]:mt-3 narrow:[:not(:empty)+&]:mt-2">
        <h1 className="page-title">{title}</h1>
        <p className="text-muted">{subtitle}</p>
      </header>
      {isLoading ? <Skeleton lines={8} /> : <Summary {...props} />}
    </Page>
  )
}

/**
 * Can take its data as complete, because `Dashboard` mounts it after loading. `buyers` and the
 * pipeline stages pass through as they came, so the removal of deleted leads below doesn't touch
 * them.
 */
function Summary(props: Props) {
  const { user, orgData, currentLeads, getAllMeetings, plan, actionsFor, isActuallyAdminMode, getDisplayName } = props
  const { getPipelineData, hidesAmounts, panelKlientaWlaczony, selectedAgentFilter, handleViewChange } = props
  const { t } = useText()
  // The panel strip, the money figures, the client tile and the newest clients share this list, so
  // a deleted lead is missing from all four alike.
  const leads = currentLeads.filter(({ deleted }) => !deleted)
  const showList = () => handleViewChange('list')
  const words = { noTopic: t('tasks.title'), noNote: t('dashboard.noNoteExtra'), remove: t('common.delete') }

  // Without client panels the grid keeps one column and the pipeline takes the full width. With
  // `hidesAmounts` the money figures aren't mounted at all, so their sums aren't computed either.
  // A task without a time is labelled as lasting all day, and its card names the owner only in
  // admin mode. Of five meetings with one completed and one sample, the tile shows 3.
  return (
    <>
      <div className={classes('grid gap-3', panelKlientaWlaczony && '@md/area:grid-cols-[minmax(0,1fr)_14rem]')}>
        <Pipeline stages={getPipelineData} onShowStatus={props.onShowStatus} />
        {panelKlientaWlaczony && (
          <ClientPanelStrip leads={leads} hasRequests={props.hasRequests} onOpen={() => handleViewChange('z_panelu')} />
        )}
      </div>
      {!hidesAmounts && (
        <MoneyFigures
          leads={leads}
          buyers={props.buyers}
          isShown={props.isShownSale}
          rates={getEffectiveFinancialPreferences(user, orgData)}
          onShowList={showList}
        />
      )}
      <TodayPlan
        items={plan.today}
        countWord={t('dashboard.todayTasks')}
        columns="@lg/area:grid-cols-2 wide:grid-cols-4"
      >
        {(item) => (
          <TaskCard
            key={dayItemKey(item)}
            item={item}
            when={item.time || t('dashboard.allDay')}
            words={words}
            owner={isActuallyAdminMode ? getFirstName(getDisplayName(item.user)) : undefined}
            {...actionsFor(item)}
          />
        )}
      </TodayPlan>
      <StatGroup className="mt-4">
        <StatTile
          label={t('dashboard.activeClients')}
          value={leads.filter(isCountedClient).length}
          onClick={showList}
        />
        <StatTile
          label={t('dashboard.plannedContacts')}
          value={getAllMeetings.filter(({ completed, isSample }) => !completed && !isSample).length}
          onClick={() => handleViewChange('calendar')}
        />
        <StatTile
          label={t('dashboard.todayTasks')}
          value={plan.today.length}
          onClick={() => handleViewChange('tasks')}
        />
      </StatGroup>
      <NewestClients
        title={selectedAgentFilter === 'all' ? t('dashboard.recentClients') : t('dashboard.agentRecentEntries')}
        leads={leads}
        onOpenLead={props.navigateToLead}
        onShowList={showList}
      />
    </>
  )
}

/*
 * Assembles the whole reports page: it turns the given statistics into figures, joins them with
 * the goal and the coach, and shows a header and one tab at a time. Data flows from useReportData
 * into useGoal, the header and the tabs, while the period and the agent filter are owned by the
 * caller. The open tab, the chosen agent and the export's busy mark are kept here, above the tabs,
 * so a chosen agent stays chosen when the tab changes. Warnings about stale figures or unread
 * calls stand above the header, visible from every tab.
 */
import { ArrowLeft, Download, FileText, Image, RefreshCw } from 'lucide-react'
import { type ReactNode, useRef, useState } from 'react'
import type { ApkUst } from '@/core/leads/needsState'
import type { LoadedLead } from '@/core/records/lead'
import type { SessionUser } from '@/core/records/user'
import { RaportApk } from '@/needs/compliance/RaportApk'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { IconButton } from '@/ui/IconButton'
import { Menu } from '@/ui/Menu'
import { Page } from '@/ui/Page'
import { Segments } from '@/ui/Segments'
import { Tabs } from '@/ui/Tabs'
import { useText } from '@/ui/useText'
import { CallTracker } from '../callTracker/CallTracker'
import type { PrevReportStats, ReportStats } from '../getReportStats'
import { useGoal } from '../goals/useGoal'
import { type OpportunityAction, OpportunitiesReport } from '../OpportunitiesReport'
import { type ReportPeriod, reportPeriods } from '../reportPeriods'
import { ActionsTab } from './ActionsTab'
import { ActivityTab } from './ActivityTab'
import { CallFiguresRow } from './CallFiguresRow'
import { DashboardTab } from './DashboardTab'
import { exportPdf, exportPicture } from './exportReport'
import { ReportsHeader } from './ReportsHeader'
import { TeamTab } from './TeamTab'
import { agentCount } from './reportFigures'
import { useReportCoach } from './useReportCoach'
import { useReportData } from './useReportData'

interface Props {
  /** Null when they could not be worked out. */
  stats: ReportStats | null
  prevStats: PrevReportStats | null
  period: ReportPeriod
  setPeriod: (period: ReportPeriod) => void
  onBack: () => void
  /**
   * Without it the refresh button is not shown. It is called through a small arrow function, so
   * the click event is not passed on as an argument.
   */
  onRefreshData?: () => void
  /**
   * Marks the refresh button as busy and changes its text; the figures already on the page stay
   * visible meanwhile.
   */
  dataLoading?: boolean
  /** The figures are those of an earlier load. */
  refreshFailed?: boolean
  getDisplayName: (email: string) => string
  /** A manager looks at his people. */
  isActuallyAdminMode: boolean
  currentUser: SessionUser
  navigateToLead: (leadId: string) => void
  /** In the same scope as the figures. */
  trackerLeads: readonly LoadedLead[]
  /** The record as this viewer may see it. */
  maskLead: (lead: LoadedLead) => LoadedLead
  trackerAllUsers: readonly { id: string; email: string; name: string }[]
  /** "all", "unassigned" or an e-mail. */
  selectedAgentFilter: string
  onOpportunityAction: OpportunityAction
  apkUst: ApkUst
  /**
   * The value type admits undefined, so code that looks up an agent without an entry has to handle
   * the missing list.
   */
  soldByAgent: Readonly<Record<string, readonly string[] | undefined>>
}

/**
 * Ties together the tab state, the list of tabs and the record of their contents: a new name here
 * does not compile until contents has an entry for it.
 */
type TabId = 'dashboard' | 'team' | 'calls' | 'actions' | 'opportunities' | 'apk' | 'activity'

/**
 * Full keys with their namespace, read through the unbound translator and not through the one for
 * raporty.
 */
const periodKeys: Record<ReportPeriod, string> = {
  this_month: 'raporty.periods.this_month',
  last_month: 'raporty.periods.last_month',
  this_week: 'raporty.periods.this_week',
}

/** The analytics centre. */
export function ReportsView(props: Props) {
  const { stats, prevStats, period, setPeriod, onBack, onRefreshData, dataLoading, getDisplayName } = props
  const { isActuallyAdminMode: isTeam, currentUser: user, navigateToLead, trackerLeads, maskLead } = props
  const { trackerAllUsers, selectedAgentFilter, apkUst, soldByAgent, onOpportunityAction } = props
  const { t } = useText('raporty')
  const { t: full } = useText()
  const [tab, setTab] = useState<TabId>('dashboard')
  // The chosen agent's e-mail, shared by the tabs that receive tabProps.
  const [selected, setSelected] = useState<string | null>(null)
  const [isExporting, setIsExporting] = useState(false)
  // Points at the element around the active tab's content, so the picture export is given that
  // part without the header or the tab bar.
  const content = useRef<HTMLDivElement>(null)
  const coach = useReportCoach()
  // Takes stats even when they are null; the code below reads figures.stats without a check, so
  // this hook has to supply usable figures in that case too.
  const data = useReportData({ stats, prevStats, period, isTeam, user })
  const { figures, emails, calls } = data
  // Has to follow useReportData, because the end of the period is read from its figures. The
  // spreads only group the shorthand names; the hook receives one flat object.
  const goal = useGoal({
    ...{ isTeam, user, selectedAgentFilter, people: trackerAllUsers },
    ...{ period, periodEnd: figures.stats.periodEndMs },
  })

  // The order here is the order on screen. The team and activity tabs need a manager's view, and
  // the needs analysis depends on apkUst.pilnuj. The const assertion keeps the values as literal
  // names, which lets them match TabId.
  const tabs = [
    { value: 'dashboard', label: t('tabs.dashboard'), shown: true },
    { value: 'team', label: t('tabs.team'), shown: isTeam },
    { value: 'calls', label: t('tabs.calls'), shown: true },
    { value: 'actions', label: t('tabs.actions'), shown: true },
    { value: 'opportunities', label: full('lifeProfile.report.tab'), shown: true },
    { value: 'apk', label: full('sek.ReportsView.analizyPotrzeb'), shown: apkUst.pilnuj },
    { value: 'activity', label: t('tabs.activity'), shown: isTeam },
  ] as const
  const offered = tabs.filter(({ shown }) => shown)
  // A tab can stop being offered while it is open, for instance when isTeam turns false on the
  // team tab. The dashboard is shown then, but the state keeps the old name, so that tab comes
  // back if it is offered again.
  const active = offered.some(({ value }) => value === tab) ? tab : 'dashboard'

  // Takes a function and not a promise, so that the busy mark is set before the export begins.
  async function runExport(run: () => Promise<void>) {
    setIsExporting(true)
    await run()
    setIsExporting(false)
  }

  // The common props of the dashboard, team and actions tabs. They get the goal as the bare number
  // cel, not the whole goal object. A manager who has filtered to one agent has isTeam true but
  // isWholeOffice false.
  const tabProps = {
    ...{ data, goal: goal.cel, isTeam, coach, selected, getDisplayName },
    isWholeOffice: isTeam && selectedAgentFilter === 'all',
    onSelect: setSelected,
  }
  // The entries are functions so that only the active tab's elements are created; the other tabs
  // are not mounted and do no work. Leaving a tab therefore unmounts it, and state kept inside it
  // is lost.
  const contents: Record<TabId, () => ReactNode> = {
    dashboard: () => <DashboardTab {...tabProps} />,
    team: () => <TeamTab {...tabProps} />,
    calls: () => (
      <div className="flex flex-col gap-3">
        <CallFiguresRow {...data} />
        <CallTracker
          user={user}
          leads={trackerLeads}
          maskLead={maskLead}
          navigateToLead={navigateToLead}
          isAdminMode={isTeam}
          selectedAgentFilter={selectedAgentFilter}
          allUsers={trackerAllUsers}
        />
      </div>
    ),
    actions: () => <ActionsTab {...tabProps} />,
    // The leads go in together with maskLead, as for the call tracker, so the receiving component
    // has to apply the mask itself before it shows a record.
    opportunities: () => (
      <OpportunitiesReport
        leads={trackerLeads}
        maskLead={maskLead}
        isManager={isTeam}
        getDisplayName={getDisplayName}
        navigateToLead={navigateToLead}
        onAction={onOpportunityAction}
        soldByAgent={soldByAgent}
      />
    ),
    apk: () => (
      <RaportApk
        leads={trackerLeads}
        ust={apkUst}
        isManager={isTeam}
        getDisplayName={getDisplayName}
        navigateToLead={navigateToLead}
      />
    ),
    activity: () => <ActivityTab emails={emails} user={user} />,
  }

  // The subtitle counts the agents for a manager and otherwise says that this is the viewer's own
  // report. The banner about failed calls offers a retry that reads the calls again, apart from
  // the page's refresh, which goes to the caller.
  return (
    <Page
      leading={<IconButton label={t('back')} icon={ArrowLeft} onClick={onBack} />}
      title={t('title')}
      text={`${t('commandCenter')} · ${isTeam ? agentCount(figures.agents.length) : t('yourReport')}`}
      actions={
        <>
          {onRefreshData && (
            <Button icon={RefreshCw} compact busy={dataLoading} onClick={() => onRefreshData()}>
              {dataLoading ? t('refreshing') : t('refreshData')}
            </Button>
          )}
          <Menu
            trigger={
              <Button icon={Download} compact busy={isExporting}>
                {isExporting ? t('exporting') : t('export')}
              </Button>
            }
            items={[
              {
                label: 'PNG',
                icon: Image,
                // The ref is read at the moment of the click, when the content is mounted; during
                // the first render it would still be null, hence the assertion.
                onSelect: () => runExport(() => exportPicture(content.current!)),
              },
              {
                label: 'PDF',
                icon: FileText,
                // It would tell of a period without calls.
                disabled: calls.loading || calls.hasFailed,
                // Built from the figures and the period, not from the screen, so the PDF export
                // gets the same input whichever tab is open.
                onSelect: () => runExport(() => exportPdf(figures, period)),
              },
            ]}
          />
          <Segments
            label={t('period')}
            options={reportPeriods.map((value) => ({ value, label: full(periodKeys[value]) }))}
            value={period}
            onChange={setPeriod}
          />
        </>
      }
    >
      {props.refreshFailed && <Banner tone="warning">{t('refreshFailed')}</Banner>}
      {calls.hasFailed && (
        <Banner
          tone="warning"
          action={
            <Button size="sm" onClick={calls.readAgain}>
              {full('kit.retry')}
            </Button>
          }
        >
          {t('callsFailed')}
        </Banner>
      )}
      <ReportsHeader figures={figures} goal={goal} selectedAgentFilter={selectedAgentFilter} />
      <Tabs label={t('title')} options={offered} value={active} onChange={setTab}>
        <div ref={content}>{contents[active]()}</div>
      </Tabs>
    </Page>
  )
}

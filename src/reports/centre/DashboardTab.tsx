/*
 * Composes the dashboard tab from top to bottom: urgent alerts, cards for the period, funnel and
 * needs, the ranking, the chosen agent's details and sales by product. The panels draw on the same
 * figures object, so they describe one period and one scope. Clicking in the ranking calls
 * onSelect, the new selection comes back through the props, and the agent found by that e-mail
 * opens in a card below the table.
 */
import { TriangleAlert, X } from 'lucide-react'
import { Avatar } from '@/ui/Avatar'
import { Banner } from '@/ui/Banner'
import { Card } from '@/ui/Card'
import { IconButton } from '@/ui/IconButton'
import { getAgentColor } from '@/core/people/people'
import { useText } from '@/ui/useText'
import { SprzedazPoProduktach } from '../SprzedazPoProduktach'
import { AgentDeepDive } from './AgentDeepDive'
import { AgentRanking } from './AgentRanking'
import { ActivityCard, FunnelCard, LeakCard, NeedsPanel } from './officePanels'
import { ContactCard, MeetingsCard, OutliersCard, PipelineCard, SalesCard } from './periodCards'
import type { ReportTabProps } from './reportTab'

/** The period at a glance. */
export function DashboardTab(props: ReportTabProps) {
  const { data, goal, isTeam, isWholeOffice, coach, selected, onSelect, getDisplayName } = props
  const { t } = useText('raporty')
  const { t: own } = useText('sek.ReportsView')
  const { figures, calls } = data
  // Only alerts of the danger type reach the banner, and its title counts these alone. With none,
  // the banner is left out.
  const urgent = figures.alerts.filter(({ type }) => type === 'danger')
  // The selection is an e-mail, looked up afresh on each render, so the open card shows current
  // figures after a reload. If the e-mail is not among the rows, find gives undefined and the card
  // disappears, though the selection itself is not cleared.
  const agent = figures.agents.find(({ email }) => email === selected)

  // The office's contact rate is passed on only for a team; for a single person it would be
  // compared with itself. Closing the card sends null, the same signal as a second click on the
  // agent's button in the ranking. The subtitle of the product sales depends on isWholeOffice, not
  // on isTeam, because a manager may have narrowed the view to one agent.
  return (
    <div className="flex flex-col gap-3">
      {urgent.length > 0 && (
        <Banner tone="danger" icon={TriangleAlert} title={`${urgent.length} ${t('alertsToday')}`}>
          <ul className="mt-1 grid gap-1">
            {urgent.map(({ email, name, msg }) => (
              <li key={`${email} ${msg}`}>
                <b>{name}</b>: {msg}
              </li>
            ))}
          </ul>
        </Banner>
      )}
      <div className="grid gap-3 @2xl/area:grid-cols-2 wide:grid-cols-4">
        <SalesCard figures={figures} goal={goal} />
        <PipelineCard figures={figures} />
        <ContactCard figures={figures} calls={calls} />
        <MeetingsCard figures={figures} />
      </div>
      <OutliersCard figures={figures} />
      <div className="grid gap-3 @2xl/area:grid-cols-2 wide:grid-cols-3">
        <FunnelCard figures={figures} />
        <ActivityCard figures={figures} />
        <LeakCard figures={figures} />
      </div>
      <NeedsPanel figures={figures} />
      <AgentRanking figures={figures} isTeam={isTeam} coach={coach} selected={selected} onSelect={onSelect} />
      {agent && (
        <Card
          title={
            <span className="flex items-center gap-2">
              <Avatar size="sm" name={agent.name} color={getAgentColor(agent.email)} />
              {agent.name}
            </span>
          }
          actions={<IconButton label={t('closeAgent')} icon={X} onClick={() => onSelect(null)} />}
        >
          <AgentDeepDive
            showsNeeds
            agent={agent}
            coach={coach}
            officeContact={isTeam ? figures.callStats?.kontaktowalnosc : null}
            startLabel={t('analyseBtn')}
          />
        </Card>
      )}
      <SprzedazPoProduktach
        dane={figures.stats.sprzedazProdukty}
        nazwa={getDisplayName}
        tytul={own('sprzedazPoProduktach')}
        podtytul={isWholeOffice ? own('produktyBiuroIAgenci') : own('produktySkladkaRoczna')}
      />
    </div>
  )
}

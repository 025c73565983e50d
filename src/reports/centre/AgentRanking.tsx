/*
 * Builds the table of agents, with a row of sums for a team, and shows the coach's answer for the
 * office beneath it. One list of columns describes both the agents' cells and the sums, so a
 * figure and its total are kept side by side; the sums are stripped just before rendering when
 * they do not apply. The choice of an agent is held by the caller: the button in a row only
 * reports it through onSelect. The office's diagnosis goes through the same ReportCoach as the
 * agents' own, under a key of its own.
 */
import { CircleCheck, Medal, Snowflake, Sparkles, Star, TriangleAlert } from 'lucide-react'
import { getAgentColor } from '@/core/people/people'
import { brandLine, hasAi } from '@/core/settings'
import { Avatar } from '@/ui/Avatar'
import { Badge } from '@/ui/Badge'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import type { Icon } from '@/ui/icon'
import { type Column, Table } from '@/ui/Table'
import { textTones } from '@/ui/tones'
import { useText } from '@/ui/useText'
import { OfLeavers } from '../OfLeavers'
import { procentDo100 } from '../statistics'
import { agentCount, type AgentRow, liczbaPl, type ReportFigures } from './reportFigures'
import { contactTone, conversionTone, cycleTone } from './reportTones'
import { officeKey, type ReportCoach } from './useReportCoach'

interface Props {
  figures: ReportFigures
  /**
   * Turns on the comparisons with the office and, from two agents up, the row of sums.
   */
  isTeam: boolean
  coach: ReportCoach
  /**
   * E-mail of the agent whose row is marked and whose button looks pressed, or null for nobody.
   */
  selected: string | null
  onSelect: (email: string | null) => void
}

/** Gold, silver and bronze. */
const medals = ['text-warning', 'text-faint', 'text-danger']

/** The agents by premium, with the office's sums. */
export function AgentRanking({ figures, isTeam, coach, selected, onSelect }: Props) {
  const { t } = useText('raporty')
  const { agents, team, stats, callStats } = figures
  // With one agent or none there is no group to add up, so even a team view goes without sums
  // then.
  const showsSums = isTeam && agents.length > 1
  // Worked out from the team's summed sales and meetings, not as a mean of the agents'
  // percentages, so an agent with many meetings weighs more. It serves both the total and the
  // comparison in the conversion column.
  const officeConversion = procentDo100(team.sales, team.meetingsHeld)
  // Agents' answers are looked up by e-mail in this same record, so officeKey has to stay a value
  // that no agent's e-mail can equal.
  const answer = coach.answers[officeKey]

  // Puts a short caption under an agent's percentage, or nothing when the view is not a team's or
  // either side is unknown. Null and undefined are tested by name because 0 is a real percentage
  // that must still be compared.
  function besideOffice(value: number | null, office: number | null | undefined) {
    if (!isTeam || value === null || office === null || office === undefined) return null
    // A band of two points either way counts as level with the office. With the office at 40, 43
    // is above, 42 and 38 are level, and 37 is below.
    const text = value > office + 2 ? t('aboveOffice') : value < office - 2 ? t('belowOffice') : t('atOffice')
    return <span className="caption block whitespace-nowrap">{text}</span>
  }

  const columns: (Column<AgentRow> | false)[] = [
    {
      header: t('ranking.agent'),
      // The place is the row's zero-based position, so the medals follow the order in which
      // figures.agents arrives; nothing is sorted here.
      cell: (agent, place) => <AgentName agent={agent} place={place} />,
      total: (
        <>
          {t('teamTotal')}
          <OfLeavers total={team.premium} rows={agents.map(({ premium }) => premium)} />
        </>
      ),
    },
    { header: t('ranking.leads'), align: 'right', cell: (agent) => agent.activeLeads, total: team.activeLeads },
    {
      header: t('ranking.callsAndMails'),
      align: 'right',
      cell: ({ calls, emails }) => `${calls} · ${emails}`,
      total: `${team.calls} · ${team.emails}`,
    },
    {
      header: t('ranking.meetings'),
      align: 'right',
      cell: ({ meetingsHeld, meetingsFailed }) => `${meetingsHeld}/${meetingsFailed}`,
      total: `${team.meetingsHeld}/${team.meetingsFailed}`,
    },
    {
      header: t('ranking.contact'),
      align: 'right',
      // A null contact gives a dash instead of 0%, which would read as an agent whom nobody
      // answers. Missing callStats take away only the comparison, not the agent's own figure.
      cell: ({ contact }) =>
        contact === null ? (
          '—'
        ) : (
          <>
            <b className={textTones[contactTone(contact)]}>{`${contact}%`}</b>
            {besideOffice(contact, callStats?.kontaktowalnosc)}
          </>
        ),
      total: callStats ? `${callStats.kontaktowalnosc}%` : '—',
    },
    {
      header: t('ranking.conversion'),
      align: 'right',
      // The percentage is printed even without meetings, but it is compared only when both the
      // agent and the team have held at least one; otherwise a 0% that rests on nothing would be
      // called below the office.
      cell: ({ closing, meetingsHeld }) => (
        <>
          <b className={textTones[conversionTone(closing)]}>{`${closing}%`}</b>
          {meetingsHeld > 0 && besideOffice(closing, team.meetingsHeld > 0 ? officeConversion : null)}
        </>
      ),
      total: `${officeConversion}%`,
    },
    {
      header: t('ranking.cycle'),
      align: 'right',
      cell: ({ avgCycleDays: days }) =>
        days === null ? '—' : <span className={textTones[cycleTone(days)]}>{`${days} d`}</span>,
      total: stats.avgSalesCycleDays === null ? '' : `${stats.avgSalesCycleDays} d`,
    },
    {
      header: t('ranking.premium'),
      align: 'right',
      // Dormant premium is passed for agents alone. The total leaves it out, so the default of 0
      // keeps that line from showing in the row of sums.
      cell: (agent) => (
        <Premium premium={agent.premium} confirmed={agent.confirmedPremium} dormant={agent.hibernatedPipeline} />
      ),
      total: <Premium premium={team.premium} confirmed={stats.confirmedPremium} />,
    },
    {
      header: t('ranking.coach'),
      align: 'right',
      // A second click on the chosen agent sends null, which closes the analysis. The office
      // button in this column's total does not touch the selection: it asks the coach with the
      // team's sums under a fixed name, and gives null where an agent's contact would go.
      cell: ({ email }) => (
        <Button size="sm" pressed={email === selected} onClick={() => onSelect(email === selected ? null : email)}>
          {t('analyse')}
        </Button>
      ),
      total: hasAi && (
        <Button
          size="sm"
          icon={Sparkles}
          busy={coach.running[officeKey]}
          onClick={() => void coach.ask(officeKey, { ...team, name: 'Zespół' }, null)}
        >
          {t('ranking.coach')}
        </Button>
      ),
    },
  ]

  // Without sums, each column is copied with its total set to undefined, which also removes the
  // office's coach button, as that lives in a total. The banner depends on the answer alone, and
  // closing it drops that answer from the coach.
  return (
    <Card
      flush
      title={`${t('rankingTitle')} · ${agentCount(agents.length)}`}
      badge={<Badge>{`KELVO ${brandLine}`.trim()}</Badge>}
    >
      <Table
        wide
        label={t('rankingTitle')}
        columns={columns.map((column) => (column && !showsSums ? { ...column, total: undefined } : column))}
        rows={agents}
        rowKey={({ email }) => email}
        isSelected={({ email }) => email === selected}
        empty={<EmptyState title={t('noAgents')} />}
      />
      {answer && (
        <Banner className="m-4" onClose={() => coach.drop(officeKey)}>
          <p>
            <b>{t('coachOfficeDiag')}</b> {answer.diagnosis}
          </p>
          <p className="mt-1.5">
            <b>{t('coachOfficeAction')}</b> {answer.actionPlan}
          </p>
        </Banner>
      )}
    </Card>
  )
}

/**
 * Places 0 to 2 find a medal colour and show an icon whose label carries the number for screen
 * readers. From place 3 on the lookup is undefined and the plain number is printed, so place 3
 * reads 4.
 */
function AgentName({ agent, place }: { agent: AgentRow; place: number }) {
  const { t } = useText('raporty')
  return (
    <div className="flex items-center gap-2.5">
      <span className="num flex w-6 items-center justify-center">
        {medals[place] ? <Medal className={medals[place]} aria-label={String(place + 1)} /> : place + 1}
      </span>
      <Avatar size="sm" name={agent.name} color={getAgentColor(agent.email)} />
      <div className="min-w-0">
        <p className="flex items-center gap-1.5 font-medium">
          <span className="truncate">{agent.name}</span>
          {agent.isTop && <Star size={14} className="flex-none text-success-text" aria-label={t('topMark')} />}
          {agent.isAtRisk && (
            <TriangleAlert size={14} className="flex-none text-warning-text" aria-label={t('riskMark')} />
          )}
        </p>
        <p className="caption truncate">{agent.email}</p>
      </div>
    </div>
  )
}

/**
 * The icon is renamed to Picture because JSX treats a lower-case tag as an HTML element, not as a
 * component. Its meaning is given only by the title on the span.
 */
function PremiumPart({ icon: Picture, title, amount }: { icon: Icon; title: string; amount: number }) {
  return (
    <span title={title} className="caption flex items-center justify-end gap-1 whitespace-nowrap">
      <Picture size={12} />
      {liczbaPl(amount)}
    </span>
  )
}

/**
 * The two smaller amounts appear only above zero, so a row without them stays one line high.
 */
function Premium({ premium, confirmed, dormant = 0 }: { premium: number; confirmed: number; dormant?: number }) {
  const { t } = useText('raporty')
  return (
    <>
      <b className="whitespace-nowrap">{`${liczbaPl(premium)} PLN`}</b>
      {confirmed > 0 && <PremiumPart icon={CircleCheck} title={t('confirmedPolicies')} amount={confirmed} />}
      {dormant > 0 && <PremiumPart icon={Snowflake} title={t('dormant')} amount={dormant} />}
    </>
  )
}

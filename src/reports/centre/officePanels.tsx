// The dashboard's panels of funnel, activity, dormant clients and needs.
import { BriefcaseBusiness, HeartPulse, Leaf, ShieldCheck } from 'lucide-react'
import { Badge } from '@/ui/Badge'
import { Banner } from '@/ui/Banner'
import { Card } from '@/ui/Card'
import { TrendZmiany } from '@/ui/charts/TrendZmiany'
import { WykresTygodni } from '@/ui/charts/WykresTygodni'
import type { Icon } from '@/ui/icon'
import { Pairs } from '@/ui/Pairs'
import { Progress } from '@/ui/Progress'
import { StatGroup } from '@/ui/StatGroup'
import { StatTile } from '@/ui/StatTile'
import { useText } from '@/ui/useText'
import type { Potrzeba } from '../needWords'
import { procentDo100 } from '../statistics'
import { FigureBar } from './FigureBar'
import { liczbaPl, type ReportFigures } from './reportFigures'

interface Props {
  figures: ReportFigures
}

/** Calls and e-mails for each client, with one decimal. */
export function actionsPerLead({ calls, emails, activeLeads }: ReportFigures['team']): string | null {
  return activeLeads > 0 ? ((calls + emails) / activeLeads).toFixed(1) : null
}

export function FunnelCard({ figures: { team, stats, conversion, agents } }: Props) {
  const { t } = useText('raporty')
  const { activeLeads, calls, emails, meetingsHeld, premium } = team
  const ofLeads = (count: number) => `· ${procentDo100(count, activeLeads)}% ${t('funnelLeadsUnit')}`

  return (
    <Card title={t('funnelTitle')}>
      <div className="flex flex-col gap-3">
        <FigureBar label={t('funnelContacts')} value={activeLeads} max={activeLeads} note={`· ${t('funnelStart')}`} />
        <FigureBar
          label={t('funnelActivity')}
          value={calls + emails}
          max={calls + emails}
          note={ofLeads(calls)}
          tone="info"
        />
        <FigureBar
          label={t('funnelMeetings')}
          value={meetingsHeld}
          max={activeLeads}
          note={ofLeads(meetingsHeld)}
          tone="teal"
        />
        <FigureBar
          label={t('funnelClosed')}
          value={stats.salesCount}
          max={meetingsHeld}
          note={`· ${conversion}%`}
          tone="success"
        />
      </div>
      <Pairs
        className="mt-3 border-t pt-3"
        pairs={[
          [t('actionsPerContact'), actionsPerLead(team) ?? '—'],
          [t('perAgentLabel'), agents.length > 0 ? liczbaPl(premium / agents.length) : '—'],
        ]}
      />
    </Card>
  )
}

export function ActivityCard({ figures: { team, stats, callCounts, pacing } }: Props) {
  const { t } = useText('raporty')
  return (
    <Card title={t('activityTitle')}>
      <Pairs
        pairs={[
          [
            t('phones'),
            <span key="phones" className="inline-flex items-center gap-2">
              <TrendZmiany curr={team.calls} prev={callCounts.prevTeam} vsPrevLabel={t('vsPrevShort')} />
              <b>{team.calls}</b>
            </span>,
          ],
          [t('emails'), <b key="emails">{team.emails}</b>],
          [t('meetingsHeldShort'), <b key="meetings">{stats.meetingsHeld}</b>],
          [t('closedPolicies'), <b key="policies">{stats.salesCount}</b>],
        ]}
      />
      <p className="caption mt-2">{t('callsSourceNote')}</p>
      <p className="mt-3 border-t pt-3 text-sm font-medium">{t('officePace')}</p>
      <WykresTygodni data={pacing} />
    </Card>
  )
}

export function LeakCard({ figures: { stats } }: Props) {
  const { t } = useText('raporty')
  const { hibernatedPremium: dormant, expectedPremium: active, hibernatedCount } = stats
  return (
    <Card title={t('pipelineLeak')} badge={dormant > 0 && <Badge tone="warning">{t('needsAttention')}</Badge>}>
      <p className="figure">{liczbaPl(dormant)}</p>
      <p className="caption mb-3">{t('dormantInfo')}</p>
      <div className="flex flex-col gap-3">
        <FigureBar label={t('activePipeline')} value={active} max={active + dormant} text={liczbaPl(active)} />
        <FigureBar
          label={t('dormantReheat')}
          value={dormant}
          max={active + dormant}
          text={liczbaPl(dormant)}
          tone="warning"
        />
      </div>
      {dormant > 5000 && (
        <Banner tone="info" className="mt-3" title={t('dormantAction')}>
          {t('dormantActionText')}
        </Banner>
      )}
      {hibernatedCount > 0 && <p className="caption mt-2">{`${hibernatedCount} ${t('contactsNoActivity')}`}</p>}
    </Card>
  )
}

const needIcons: [Potrzeba, Icon, string][] = [
  ['health', HeartPulse, 'raporty.needsHealth'],
  ['accident', ShieldCheck, 'raporty.needsAccident'],
  ['life', Leaf, 'raporty.needsLife'],
  ['business', BriefcaseBusiness, 'raporty.needsBusiness'],
]

export function NeedsPanel({ figures: { needs } }: Props) {
  const { t } = useText()
  const total = Object.values(needs).reduce((sum, count) => sum + count, 0)
  return (
    <section className="flex flex-col gap-2">
      <h2 className="font-semibold">{t('raporty.needsTitle')}</h2>
      <StatGroup>
        {needIcons.map(([need, icon, labelKey]) => {
          const share = procentDo100(needs[need], total)
          return (
            <StatTile key={need} icon={icon} label={t(labelKey)} value={needs[need]} note={`${share}%`}>
              <Progress label={t(labelKey)} value={share} />
            </StatTile>
          )
        })}
      </StatGroup>
      <p className="caption px-1">{`${total} ${t('raporty.needsTotal')}`}</p>
    </section>
  )
}

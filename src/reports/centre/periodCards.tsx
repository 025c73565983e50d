// The dashboard's four cards of the period.
import { PhoneOff } from 'lucide-react'
import { withColon } from '@/core/texts/text'
import { Badge } from '@/ui/Badge'
import { Card } from '@/ui/Card'
import { PasekBenchmarku } from '@/ui/charts/PasekBenchmarku'
import { TrendZmiany } from '@/ui/charts/TrendZmiany'
import { EmptyState } from '@/ui/EmptyState'
import { LoadFailed } from '@/ui/LoadFailed'
import { Loading } from '@/ui/Loading'
import { Pairs } from '@/ui/Pairs'
import { textTones, toneColor } from '@/ui/tones'
import { useText } from '@/ui/useText'
import { procentDo100 } from '../statistics'
import { FigureBar } from './FigureBar'
import { kpiTargets, liczbaPl, type ReportFigures } from './reportFigures'
import { contactTone, conversionTone, missedTone } from './reportTones'
import type { ReportData } from './useReportData'

interface Props {
  figures: ReportFigures
}

export function SalesCard({ figures, goal }: Props & { goal: number }) {
  const { t } = useText('raporty')
  const { stats, prev, forecast } = figures
  const isBehind = goal > 0 && forecast.projectedEOM < goal

  return (
    <Card title={t('salesCard')}>
      <p className="figure">
        {liczbaPl(stats.totalPremium)} <small className="text-base font-medium text-muted">PLN</small>
      </p>
      <p className="caption mb-2 flex flex-wrap items-center gap-2">
        {`${stats.salesCount} ${t('policies')}`}
        <TrendZmiany curr={stats.totalPremium} prev={prev.totalPremium} />
      </p>
      <Pairs
        pairs={[
          stats.confirmedPremium > 0 && [
            t('confirmedPolicies'),
            `${liczbaPl(stats.confirmedPremium)}\u00a0PLN · ${stats.confirmedSalesCount}\u00a0${t('confirmedSalesUnit')}`,
          ],
          forecast.applies && [t('dailyRate'), `${liczbaPl(forecast.dailyRate)} ${t('perDay')}`],
          forecast.applies && [
            t('forecastEOM'),
            <span key="eom" className={isBehind ? 'text-warning-text' : undefined}>
              {liczbaPl(forecast.projectedEOM)} PLN
            </span>,
          ],
          stats.avgSalesCycleDays !== null && [t('avgCycle'), `${stats.avgSalesCycleDays} d`],
        ]}
      />
      {!forecast.applies && <p className="caption mt-2">{t('forecastMonthOnly')}</p>}
    </Card>
  )
}

export function PipelineCard({ figures: { stats } }: Props) {
  const { t } = useText('raporty')
  const { realisticPremium, expectedPremium, hibernatedPremium } = stats
  const all = expectedPremium + hibernatedPremium

  return (
    <Card title={t('pipelineCard')}>
      <p className="caption">{t('realisticPipeline')}</p>
      <p className="figure mb-2">
        {liczbaPl(realisticPremium)} <small className="text-base font-medium text-muted">{`PLN / ${t('perYr')}`}</small>
      </p>
      <Pairs className="mb-3" pairs={[[t('optimisticPipeline'), `${liczbaPl(expectedPremium)}\u00a0PLN`]]} />
      <FigureBar
        label={t('dormant')}
        value={hibernatedPremium}
        max={all}
        text={`${liczbaPl(hibernatedPremium)} PLN`}
        tone="warning"
      />
      <p className="caption mt-1">{`${procentDo100(hibernatedPremium, all)}${t('dormantFrozen')}`}</p>
    </Card>
  )
}

export function ContactCard({ figures: { callStats }, calls }: Props & { calls: ReportData['calls'] }) {
  const { t } = useText('raporty')
  const { t: full } = useText()
  if (calls.loading || calls.hasFailed || !callStats) {
    return (
      <Card title={t('contactCard')}>
        {calls.loading ? (
          <Loading text={t('loading')} />
        ) : calls.hasFailed ? (
          <LoadFailed text={t('callsFailed')} onRetry={calls.readAgain} />
        ) : (
          <EmptyState icon={PhoneOff} title={t('noCallData')} />
        )}
      </Card>
    )
  }

  const { kontaktowalnosc, odebral, nieodebral, oddzwoni, total, bestWindows } = callStats
  const target = kpiTargets.kontaktowalnosc
  return (
    <Card title={t('contactCard')}>
      <p className={`figure ${textTones[contactTone(kontaktowalnosc)]}`}>{kontaktowalnosc}%</p>
      <p className="caption mb-2">{`${withColon(full('callTracker.answered'))} ${odebral} ${t('callsOf')} ${total}`}</p>
      <PasekBenchmarku
        value={kontaktowalnosc}
        bench={target}
        color={toneColor(kontaktowalnosc >= target.good ? 'success' : 'warning')}
      />
      <p className="caption mb-3 text-center">{`${t('targetMark')} ${target.good}%`}</p>
      <Pairs
        pairs={[
          [t('callAnswered'), odebral],
          [t('callNoAnswer'), nieodebral],
          [t('callCallBack'), oddzwoni],
        ]}
      />
      {bestWindows.length > 0 && (
        <div className="mt-3 border-t pt-3">
          <p className="caption mb-1">{t('bestWindows')}</p>
          <Pairs
            pairs={bestWindows
              .slice(0, 2)
              .map(({ day, hour, rate }) => [
                `${day} ${hour}:00–${hour + 1}:00`,
                <b key={hour} className={rate >= 50 ? 'text-success-text' : 'text-warning-text'}>{`${rate}%`}</b>,
              ])}
          />
        </div>
      )}
    </Card>
  )
}

export function MeetingsCard({ figures: { stats, prev, missed, conversion } }: Props) {
  const { t } = useText('raporty')
  const { t: full } = useText()
  const held = stats.meetingsHeld
  const failed = stats.meetingsFailed
  const { noShow, konwersja } = kpiTargets
  const missedBar = missed <= noShow.good ? 'success' : missed <= noShow.avg ? 'warning' : 'danger'

  return (
    <Card title={t('meetingCard')}>
      <div className="mb-3 grid grid-cols-2 gap-3">
        <div>
          <p className="caption">{t('meetingsHeld')}</p>
          <p className="figure">{held}</p>
          <span title={full('kit.vsPrevious')}>
            <TrendZmiany curr={held} prev={prev.meetingsHeld} vsPrevLabel="" />
          </span>
        </div>
        <div>
          <p className="caption">{t('meetingsFailed')}</p>
          <p className="figure">{failed}</p>
          <span title={full('kit.vsPrevious')}>
            <TrendZmiany curr={failed} prev={prev.meetingsFailed} higherIsBetter={false} vsPrevLabel="" />
          </span>
        </div>
      </div>
      <Pairs
        pairs={[[t('noShowRate'), <b key="missed" className={textTones[missedTone(missed)]}>{`${missed}%`}</b>]]}
      />
      <PasekBenchmarku value={missed} bench={noShow} color={toneColor(missedBar)} />
      <Pairs
        className="mt-2"
        pairs={[
          [
            t('convToPolicy'),
            <b key="conversion" className={textTones[conversionTone(conversion)]}>{`${conversion}%`}</b>,
          ],
        ]}
      />
      <PasekBenchmarku value={conversion} bench={konwersja} color={toneColor(conversionTone(conversion))} />
    </Card>
  )
}

export function OutliersCard({ figures: { stats } }: Props) {
  const { t } = useText('raporty')
  if (stats.outlierLeads.length === 0) return null
  return (
    <Card
      title={t('outlierTitle')}
      text={t('outlierHint')}
      badge={<Badge tone="warning">{stats.outlierLeads.length}</Badge>}
    >
      <ul className="grid gap-1 text-sm">
        {stats.outlierLeads.map(({ id, name, amount, premiumType, annual }) => (
          <li key={id} className="wrap-anywhere">
            <b>{name}</b>
            {` — ${amount} (${premiumType || '-'}) → ${liczbaPl(annual)} PLN/${t('perYr')}`}
          </li>
        ))}
      </ul>
    </Card>
  )
}

/*
 * Renders the block above the tabs: a card with the score ring and the goal, and a group of five
 * tiles for premium, pipeline, contact, conversion and sales cycle. Everything comes ready in
 * ReportFigures except the previous period's conversion, which is worked out here for the trend. A
 * figure with nothing behind it is shown as a dash without a tone, so that missing data does not
 * look like a bad result.
 */
import { ChartNoAxesCombined, Phone, Target, Timer, Wallet } from 'lucide-react'
import { Card } from '@/ui/Card'
import { PierscienWyniku } from '@/ui/charts/PierscienWyniku'
import { TrendZmiany } from '@/ui/charts/TrendZmiany'
import { StatGroup } from '@/ui/StatGroup'
import { StatTile } from '@/ui/StatTile'
import { useText } from '@/ui/useText'
import type { ReportGoal } from '../goals/useGoal'
import { reportsAnchors } from '../reportsAnchors'
import { procentDo100 } from '../statistics'
import { GoalPanel } from './GoalPanel'
import { liczbaPl, type ReportFigures } from './reportFigures'
import { contactTone, conversionTone, cycleTone } from './reportTones'

interface Props {
  figures: ReportFigures
  goal: ReportGoal
  /**
   * Passed on to GoalPanel, which needs it to name the agent whose goal is shown; the tiles do not
   * use it.
   */
  selectedAgentFilter: string
}

/** The score, the goal and the five figures that stay above every tab. */
export function ReportsHeader({ figures, goal, selectedAgentFilter }: Props) {
  const { t } = useText('raporty')
  const { stats, prev, callStats, conversion, forecast, health } = figures
  // The held meetings decide whether a conversion exists at all: with 0 the tile shows a dash and
  // drops both its tone and its trend. A null cycle likewise means that there is no figure, and
  // its note says there were no sales.
  const { meetingsHeld, avgSalesCycleDays: cycle } = stats

  // Without callStats the contact tile says there is no data only if areCallsKnown holds;
  // otherwise the note stays empty, since unread calls are not the same as none. The cycle's note
  // has its limits written here: 14 days still gets the best text, 15 to 21 the middle one and 22
  // the slow one. Its colour comes from cycleTone, so a change to these limits does not carry over
  // to the tone.
  return (
    <div id={reportsAnchors.figures} className="grid gap-3 wide:grid-cols-[22rem_1fr]">
      <Card title={t('kelvoScore')} text={t('scoreComponents')}>
        <div className="flex items-center gap-4">
          <PierscienWyniku score={health} />
          <GoalPanel
            goal={goal}
            selectedAgentFilter={selectedAgentFilter}
            premium={stats.totalPremium}
            forecast={forecast}
          />
        </div>
      </Card>
      <StatGroup className="wide:[&>div]:h-full wide:[&>div>*]:basis-[30%]!">
        <StatTile
          label={t('kpiPremium')}
          icon={Wallet}
          value={liczbaPl(stats.totalPremium)}
          unit="PLN"
          tone="success"
          note={`${stats.salesCount} ${t('policies')}`}
        >
          <TrendZmiany curr={stats.totalPremium} prev={prev.totalPremium} />
        </StatTile>
        <StatTile
          label={t('kpiPipeline')}
          icon={ChartNoAxesCombined}
          value={liczbaPl(stats.expectedPremium)}
          unit="PLN"
          note={t('pipelineSub')}
        />
        <StatTile
          label={t('kpiContact')}
          icon={Phone}
          value={callStats ? `${callStats.kontaktowalnosc}%` : '—'}
          tone={callStats ? contactTone(callStats.kontaktowalnosc) : undefined}
          note={callStats ? `${callStats.odebral}/${callStats.total}` : figures.areCallsKnown && t('noData')}
        />
        <StatTile
          label={t('kpiConversion')}
          icon={Target}
          value={meetingsHeld > 0 ? `${conversion}%` : '—'}
          tone={meetingsHeld > 0 ? conversionTone(conversion) : undefined}
        >
          {meetingsHeld > 0 && (
            <TrendZmiany curr={conversion} prev={procentDo100(prev.salesCount, prev.meetingsHeld)} />
          )}
        </StatTile>
        <StatTile
          label={t('kpiCycle')}
          icon={Timer}
          value={cycle === null ? '—' : `${cycle} d`}
          tone={cycle === null ? undefined : cycleTone(cycle)}
          note={
            cycle === null
              ? t('noSales')
              : cycle <= 14
                ? t('cycleBlast')
                : cycle <= 21
                  ? t('cycleGood')
                  : t('cycleSlow')
          }
        />
      </StatGroup>
    </div>
  )
}

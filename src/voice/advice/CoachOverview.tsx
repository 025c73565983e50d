import { FileCheck, Flame, Thermometer, Users } from 'lucide-react'
import { Badge } from '@/ui/Badge'
import { classes } from '@/ui/classes'
import { StatGroup } from '@/ui/StatGroup'
import { StatTile } from '@/ui/StatTile'
import { textTones } from '@/ui/tones'
import { useText } from '@/ui/useText'
import type { CoachAnalysis, CoachData } from './generateDailyCoach'

const stats = [
  { field: 'total', labelKey: 'dailyCoach.statsActive', icon: Users, tone: 'neutral' },
  { field: 'hotCount', labelKey: 'dailyCoach.statsHot', icon: Flame, tone: 'danger' },
  { field: 'warmCount', labelKey: 'dailyCoach.statsWarm', icon: Thermometer, tone: 'warning' },
  { field: 'signedLastWeek', labelKey: 'dailyCoach.statsPolicies', icon: FileCheck, tone: 'success' },
] as const

const alerts = [
  { field: 'hotNoStep', labelKey: 'dailyCoach.alertHotNoStep', tone: 'danger' },
  { field: 'noContact', labelKey: 'dailyCoach.alertNoContact', tone: 'warning' },
  { field: 'stuck', labelKey: 'dailyCoach.alertStuck', tone: 'neutral' },
  { field: 'untouched', labelKey: 'dailyCoach.alertUntouched', tone: 'neutral' },
] as const

/** The portfolio in figures, the verdict on the week, and what calls for attention. */
export function CoachOverview({ coach }: { coach: CoachData }) {
  return (
    <>
      <CoachStatsRow analysis={coach._analysis} />
      <CoachVerdict coach={coach} />
      <CoachAlertChips analysis={coach._analysis} />
    </>
  )
}

function CoachStatsRow({ analysis }: { analysis: CoachAnalysis }) {
  const { t } = useText()
  return (
    <StatGroup>
      {stats.map(({ field, labelKey, icon, tone }) => (
        <StatTile key={field} label={t(labelKey)} value={analysis[field]} icon={icon} tone={tone} />
      ))}
    </StatGroup>
  )
}

function CoachVerdict({ coach: { headline, assessment, _analysis } }: { coach: CoachData }) {
  const { t } = useText()
  const { signedLastWeek: policies, total } = _analysis
  const color = textTones[policies > 0 ? 'success' : 'danger']

  return (
    <section className="space-y-1.5 rounded-lg bg-fill p-4 wrap-break-word">
      <div className="flex items-center justify-between gap-2">
        <h3 className={classes('text-sm font-semibold', color)}>{t('dailyCoach.kelvoSays')}</h3>
        {assessment && <Badge>{t('dailyCoach.policiesCount', { policies, total })}</Badge>}
      </div>
      {headline && <p className={classes('text-md font-semibold', color)}>{headline}</p>}
      {assessment && <p>{assessment}</p>}
    </section>
  )
}

function CoachAlertChips({ analysis }: { analysis: CoachAnalysis }) {
  const { t } = useText()
  const raised = alerts.filter(({ field }) => analysis[field] > 0)
  if (raised.length === 0) return null

  return (
    <div className="flex flex-wrap gap-2">
      {raised.map(({ field, labelKey, tone }) => (
        <Badge key={field} tone={tone}>
          {analysis[field]}× {t(labelKey)}
        </Badge>
      ))}
    </div>
  )
}

/*
 * Shows four tiles on the period's calls: how many there were, the share answered, the average
 * attempts and those not answered. It takes the report data whole, reading the figures from
 * callStats and the loading state from calls.
 */
import { CircleCheck, Phone, PhoneMissed, RotateCcw } from 'lucide-react'
import { Loading } from '@/ui/Loading'
import { StatGroup } from '@/ui/StatGroup'
import { StatTile } from '@/ui/StatTile'
import { useText } from '@/ui/useText'
import { procentDo100 } from '../statistics'
import { contactTone } from './reportTones'
import type { ReportData } from './useReportData'

/** The period's logged calls in four figures. */
export function CallFiguresRow({ figures: { callStats }, calls }: ReportData) {
  const { t } = useText('raporty')
  // Loading is tested before the missing figures, so a running read shows its message and not an
  // empty place.
  if (calls.loading) return <Loading text={t('loading')} />
  // That they could not be read stands above the tabs.
  if (!callStats) return null
  const { total, uniqueLeads, kontaktowalnosc, odebral, avgProby, nieodebral } = callStats

  // The contact rate's tile notes the count of answered calls behind the percentage. The last tile
  // does the reverse: its value is the count, and its note the share of all calls.
  return (
    <StatGroup>
      <StatTile icon={Phone} label={t('totalCalls')} value={total} note={`${uniqueLeads} ${t('uniqueClients')}`} />
      <StatTile
        icon={CircleCheck}
        label={t('contactRate')}
        value={`${kontaktowalnosc}%`}
        tone={contactTone(kontaktowalnosc)}
        note={odebral}
      />
      <StatTile icon={RotateCcw} label={t('avgAttempts')} value={avgProby} note={t('attemptsBefore')} />
      <StatTile
        icon={PhoneMissed}
        label={t('notAnswered')}
        value={nieodebral}
        note={`${procentDo100(nieodebral, total)}${t('allAttempts')}`}
      />
    </StatGroup>
  )
}

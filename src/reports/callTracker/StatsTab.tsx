import { Card } from '@/ui/Card'
import { StatGroup } from '@/ui/StatGroup'
import { StatTile } from '@/ui/StatTile'
import { useText } from '@/ui/useText'
import { FigureBar } from '../centre/FigureBar'
import type { CallStats } from './callFigures'
import type { SmsStats } from './smsFigures'

export function StatsTab({ stats, sms, allSms }: { stats: CallStats; sms: SmsStats; allSms: number }) {
  const { t } = useText()
  const { total, odebral, nieodebral, oddzwoni, rate, uniqueLeads } = stats
  const ofAll = `${t('callTracker.of')} ${total}`
  return (
    <div className="flex flex-col gap-3">
      <StatGroup>
        <StatTile
          label={t('callTracker.contactability')}
          value={`${rate}%`}
          tone={rate >= 50 ? 'success' : 'warning'}
          note={`${odebral} ${ofAll}`}
        />
        <StatTile label={t('callTracker.answered')} value={odebral} note={ofAll} />
        <StatTile label={t('callTracker.noAnswer')} value={nieodebral} note={ofAll} />
        <StatTile label={t('lead.callCallBack')} value={oddzwoni} note={t('lead.clients')} />
        <StatTile label={t('lead.clients')} value={uniqueLeads} note={t('callTracker.withCalls')} />
        <StatTile
          label={t('callTracker.smsSentTotal')}
          value={allSms}
          note={sms.total > 0 ? `${sms.skutecznosc}% ${t('callTracker.effectiveness')}` : t('common.noData')}
        />
      </StatGroup>
      <Card title={t('callTracker.resultBreakdown')}>
        <div className="flex flex-col gap-3">
          <FigureBar label={t('callTracker.answered')} value={odebral} max={total} tone="success" />
          <FigureBar label={t('callTracker.noAnswer')} value={nieodebral} max={total} tone="warning" />
          <FigureBar label={t('lead.callCallBack')} value={oddzwoni} max={total} tone="info" />
        </div>
      </Card>
    </div>
  )
}

import { Lightbulb, RefreshCw, Sparkles } from 'lucide-react'
import { formatLongDay } from '@/core/time/formatDates'
import type { Lead } from '@/core/records/lead'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Dialog } from '@/ui/Dialog'
import { LoadFailed } from '@/ui/LoadFailed'
import { useNow } from '@/ui/useNow'
import { useText } from '@/ui/useText'
import { AdviceState } from './AdviceState'
import type { Advice } from './askTrainer'
import { CoachInsightCard } from './CoachInsightCard'
import { CoachOverview } from './CoachOverview'
import type { CoachData } from './generateDailyCoach'

interface Props {
  /** The agent's own. */
  leads: readonly Lead[]
  /** Null while the coach is at work. */
  advice: Advice<CoachData> | null
  onRegenerate: () => void
  onLeadClick: (lead: Lead) => void
  onClose: () => void
}

export function DailyCoachPanel({ leads, advice, onRegenerate, onLeadClick, onClose }: Props) {
  const { t } = useText('dailyCoach')
  const today = useNow(60_000)

  function openLead(lead: Lead) {
    onClose()
    onLeadClick(lead)
  }

  return (
    <Dialog
      size="lg"
      title={t('title')}
      subtitle={formatLongDay(today)}
      icon={Sparkles}
      onClose={onClose}
      footerStart={<span className="caption narrow:text-center">{t('footer')}</span>}
      footer={
        <>
          {advice && (
            <Button size="lg" variant="ghost" icon={RefreshCw} title={t('refreshHint')} onClick={onRegenerate}>
              {t('refresh')}
            </Button>
          )}
          <Button size="lg" variant="primary" onClick={onClose}>
            {t('startDay')}
          </Button>
        </>
      }
    >
      <AdviceState
        advice={advice}
        waitingTitle={t('analyzing')}
        waitingText={t('analyzingDetails', { count: leads.length })}
        failure={<LoadFailed title={t('errorMsg')} onRetry={onRegenerate} />}
      >
        {(coach) => <Coaching coach={coach} leads={leads} onOpenLead={openLead} />}
      </AdviceState>
    </Dialog>
  )
}

interface CoachingProps {
  coach: CoachData
  leads: readonly Lead[]
  onOpenLead: (lead: Lead) => void
}

function Coaching({ coach, leads, onOpenLead }: CoachingProps) {
  const { t } = useText('dailyCoach')
  return (
    <>
      <CoachOverview coach={coach} />
      {coach.pattern_warning && (
        <section className="rounded-md bg-warning-soft px-3 py-2.25 text-sm wrap-break-word text-warning-text">
          <h3 className="font-semibold">{t('patternWarning')}</h3>
          {coach.pattern_warning}
        </section>
      )}
      {coach.lead_insights.length > 0 && (
        <section>
          <h3 className="mb-2 font-semibold">{t('priorities')}</h3>
          <ol className="panel divide-y overflow-clip">
            {coach.lead_insights.map((insight, place) => (
              <CoachInsightCard
                key={place}
                insight={insight}
                place={place}
                lead={leads.find(({ id }) => id === insight._leadId)}
                onOpenLead={onOpenLead}
              />
            ))}
          </ol>
        </section>
      )}
      {coach.coach_tip && (
        <Banner icon={Lightbulb} title={t('technique')}>
          {coach.coach_tip}
        </Banner>
      )}
    </>
  )
}

import { Sparkles } from 'lucide-react'
import { formatDateDMY } from '@/core/time/formatDates'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Dot } from '@/ui/Dot'
import { Loading } from '@/ui/Loading'
import { Section } from '@/ui/Section'
import { useNow } from '@/ui/useNow'
import { useText } from '@/ui/useText'
import { AnalysisView } from '../analysis/AnalysisView'
import { readAnalysis, scoreTone } from '../analysis/storedAnalysis'
import type { CardProps, CardSection } from '../cardProps'
import { MissedTasks } from '../tasks/MissedTasks'
import { missedTasks } from '../tasks/taskRules'

export default { place: 'right', order: 180, Component: AiBlock } satisfies CardSection

function AiBlock(card: CardProps) {
  const { t } = useText()
  const { lead, isGeneratingSummary, anchors, memory } = card
  const analysis = readAnalysis(lead.aiSummary)
  const missed = missedTasks(lead, useNow(60_000))
  const facts = analysis && !isGeneratingSummary && (
    <>
      <span className="caption narrow:hidden">
        {t('app.lastAnalysis')} {formatDateDMY(lead.aiSummaryDate)}
      </span>
      {analysis.score > 0 && <Badge tone={scoreTone(analysis.score)}>{analysis.score}/10</Badge>}
    </>
  )

  return (
    <div id={anchors.analysis} className="flex flex-col gap-2">
      <Section
        icon={Sparkles}
        title={isGeneratingSummary ? t('app.analyzing') : t('leadCard.kelvoIntelligence')}
        badge={
          <>
            {facts}
            {missed.length > 0 && (
              <span title={t('leadCard.siMissedTitle')} className="flex">
                <Dot tone="danger" />
              </span>
            )}
          </>
        }
        open={memory.collapsedSummaries[lead.id] ?? false}
        onToggle={(open) => memory.setCollapsedSummaries((all) => ({ ...all, [lead.id]: open }))}
        className="rounded-lg border-b-0 bg-fill px-3.5"
      >
        {isGeneratingSummary ? <Loading text={t('app.analyzing')} /> : <Body {...card} />}
      </Section>
      <MissedTasks missed={missed} clientName={lead.name} />
    </div>
  )
}

function Body({ lead, viewer, actions }: CardProps) {
  const { t } = useText()
  const analysis = readAnalysis(lead.aiSummary)
  // It quotes notes that the mask hides, and its own buttons would write to placeholders.
  if (lead.isMaskedByRodo) {
    return (
      <p className="text-soft">{t(lead.aiSummary ? 'sek.PortfolioView.daneChronione' : 'leadCard.siNoAnalysis')}</p>
    )
  }
  const renewKey = analysis ? 'leadCard.siRefresh' : lead.aiSummary ? 'leadCard.siNewAnalysis' : 'app.createProfile'

  return (
    <div className="flex flex-col gap-3">
      {analysis ? (
        <AnalysisView
          analysis={analysis}
          onCopied={() => actions.setAiToast({ type: 'success', message: t('leadCard.siSms') })}
        />
      ) : (
        <p className="wrap-anywhere whitespace-pre-line text-soft">{lead.aiSummary || t('leadCard.siNoAnalysis')}</p>
      )}
      {viewer.mayEdit && (
        <Button
          size="sm"
          icon={Sparkles}
          className={analysis ? 'self-end' : 'self-start'}
          onClick={() => actions.analyseLead(lead)}
        >
          {t(renewKey)}
        </Button>
      )}
    </div>
  )
}

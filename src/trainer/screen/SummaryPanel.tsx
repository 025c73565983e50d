/*
 * Shows the summary of a talk, or whichever state comes before it: being written, heard but not
 * yet summarised, or nothing so far. The checks run in that order, and the first that fits
 * decides.
 */
import { FileText } from 'lucide-react'
import { AiReportView } from '@/ui/AiReportView'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { EmptyState } from '@/ui/EmptyState'
import { Loading } from '@/ui/Loading'
import { useText } from '@/ui/useText'
import { awaitsSummary, type DeskState } from '../desk/deskState'

interface Props {
  state: DeskState
  onSummarize: () => Promise<void>
}

export function SummaryPanel({ state, onSummarize }: Props) {
  const { t } = useText('trenerAI')
  return (
    <Card title={t('summaryLabel')}>
      <div className="h-130 overflow-y-auto narrow:h-auto">{content()}</div>
    </Card>
  )

  function content() {
    const { summary, progress, notice } = state
    // Null means that no summary is being made. An empty text means that one is, with no message
    // yet, so the general wording stands in; testing for truth would hide the loading.
    if (progress !== null) return <Loading text={progress || t('summaryGenerating')} />
    if (awaitsSummary(state))
      return (
        <>
          <EmptyState
            icon={FileText}
            title={t('heardButNotSummarized')}
            text={notice}
            action={
              <Button variant="primary" onClick={() => void onSummarize()}>
                {t('summarizeHeard')}
              </Button>
            }
          />
          <AiReportView content={summary} />
        </>
      )
    // Nothing is waiting here, so an empty summary gets the placeholder.
    return summary ? <AiReportView content={summary} /> : <EmptyState icon={FileText} title={t('summaryPlaceholder')} />
  }
}

import { LoadFailed } from '@/ui/LoadFailed'
import { Progress } from '@/ui/Progress'
import { useText } from '@/ui/useText'
import type { Root } from './root'

interface Props {
  root: Pick<Root, 'reportsFailed' | 'dataLoading' | 'reportProgress' | 'leads'>
  onRetry: () => unknown
}

/** Stands where figures would be: without the clients' histories they would be wrong. */
export function ReportLeadsLoading({ root, onRetry }: Props) {
  const { t } = useText('raporty')
  const { reportsFailed, dataLoading, reportProgress: count, leads } = root
  if (reportsFailed && !dataLoading) {
    return <LoadFailed className="mt-16" title={t('leadsFailed')} text={t('leadsFailedText')} onRetry={onRetry} />
  }
  return (
    <div role="status" className="mx-auto mt-24 grid max-w-80 animate-appear-late gap-2 px-6 text-center">
      <p className="font-semibold">{t('loadingLeads')}</p>
      <Progress
        label={t('loadingLeads')}
        value={count > 0 ? (count / Math.max(count, leads.length)) * 100 : undefined}
      />
      <p className="caption">{count > 0 && t('loadingLeadsCount', { n: count })}</p>
    </div>
  )
}

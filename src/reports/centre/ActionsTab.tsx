import { ArrowRight, Trophy } from 'lucide-react'
import { Badge } from '@/ui/Badge'
import { EmptyState } from '@/ui/EmptyState'
import { PageSection } from '@/ui/PageSection'
import { toneColor } from '@/ui/tones'
import { useText } from '@/ui/useText'
import { actionPlan } from './actionPlan'
import { AlertList } from './AlertList'
import type { ReportTabProps } from './reportTab'

/** What to do first. */
export function ActionsTab({ data: { figures }, goal }: ReportTabProps) {
  const { t } = useText('raporty')
  const { items, isCalm } = actionPlan(figures, goal)

  return (
    <div className="flex flex-col gap-3">
      <AlertList title={t('anomaliesAction')} alerts={figures.alerts} />
      <PageSection title={t('actionPlan')}>
        {items.map(({ title, action, priority, tone }) => (
          <article key={title} className="panel border-l-3 p-4" style={{ borderLeftColor: toneColor(tone) }}>
            <div className="mb-1.5 flex flex-wrap items-center gap-2">
              <Badge tone={priority === 1 ? 'danger' : 'warning'}>{`${t('priority')} ${priority}`}</Badge>
              <h3 className="font-semibold wrap-anywhere">{title}</h3>
            </div>
            <p className="flex gap-2 text-sm text-soft">
              <ArrowRight size={14} className="mt-0.75 flex-none" />
              {action}
            </p>
          </article>
        ))}
        {isCalm && <EmptyState className="panel" icon={Trophy} title={t('noProblems')} text={t('noProblemsKeep')} />}
      </PageSection>
    </div>
  )
}

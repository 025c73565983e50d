import { CloudOff, Lock, SearchX } from 'lucide-react'
import { formatDateTime } from '@/core/time/formatDates'
import { getFirstName } from '@/core/people/people'
import { AiReportView } from '@/ui/AiReportView'
import { Banner } from '@/ui/Banner'
import { EmptyState } from '@/ui/EmptyState'
import { Tabs } from '@/ui/Tabs'
import { useIsOnline } from '@/ui/useIsOnline'
import { useText } from '@/ui/useText'
import { reliabilityText } from '../../research/research'
import type { CardProps, CardSection } from '../cardProps'
import { importantEntries, listedEntries } from '../history/timelineEntries'
import { Timeline } from '../history/Timeline'
import { NextStep } from '../tasks/NextStep'
import { Planner } from '../tasks/Planner'

export default { place: 'right', order: 190, Component: HistoryBox } satisfies CardSection

function HistoryBox(card: CardProps) {
  const { t } = useText()
  const isOnline = useIsOnline()
  const { lead, anchors, memory } = card
  const tab = memory.timelineModes[lead.id] ?? 'important'
  const showTab = (chosen: string) => memory.setTimelineModes((all) => ({ ...all, [lead.id]: chosen }))
  const tabs = [
    { value: 'important', label: t('leadCard.tabFacts') },
    { value: 'all', label: t('app.tabAllHistory') },
    { value: 'investigation', label: t('leadCard.tabInvestigation') },
    { value: 'planner', label: t('leadCard.tabPlanner'), id: anchors.planner },
  ]

  return (
    <section className="-mt-2 wide:min-h-100">
      {!isOnline && lead._fromIndex && (
        <Banner icon={CloudOff} className="mt-2">
          {t('leadCard.historyNeedsConnection')}
        </Banner>
      )}
      <Tabs label={t('leadCard.history')} options={tabs} value={tab} onChange={showTab}>
        {tab === 'important' && (
          <>
            <NextStep card={card} onShowPlanner={() => showTab('planner')} />
            <Timeline card={card} entries={importantEntries(lead.history)} />
          </>
        )}
        {tab === 'all' && (
          <div className="@2xl/area:-mr-2 @2xl/area:max-h-[80dvh] @2xl/area:overflow-y-auto @2xl/area:pt-1 @2xl/area:pr-2">
            <Timeline card={card} entries={listedEntries(lead.history)} />
          </div>
        )}
        {tab === 'investigation' && <Investigation {...card} />}
        {tab === 'planner' && <Planner {...card} />}
      </Tabs>
    </section>
  )
}

function Investigation({ lead: { osintReport, isMaskedByRodo }, viewer }: CardProps) {
  const { t } = useText()
  if (!osintReport) return <EmptyState icon={SearchX} title={t('sek.KartaKlienta.brakWygenerowanegoWywiadu')} />
  if (isMaskedByRodo) return <EmptyState icon={Lock} title={t('sek.PortfolioView.daneChronione')} />

  return (
    <>
      <div className="mb-3 flex flex-wrap items-baseline justify-between gap-x-3">
        <h3 className="font-semibold">
          {t('sek.KartaKlienta.raportOsint')} {formatDateTime(osintReport.date)}
        </h3>
        <p className="caption">
          {t('app.author')} {getFirstName(viewer.nameOf(osintReport.author))}
        </p>
        <p className="caption w-full">{reliabilityText(osintReport)}</p>
      </div>
      <AiReportView content={osintReport.content} />
    </>
  )
}

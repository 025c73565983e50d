import { PhoneCall, PhoneMissed, RotateCcw, SearchX } from 'lucide-react'
import { useState } from 'react'
import type { CallResult, LoadedLead } from '@/core/records/lead'
import { withColon } from '@/core/texts/text'
import { dataGodzinaPl } from '@/core/time/formatDates'
import { Avatar } from '@/ui/Avatar'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { classes } from '@/ui/classes'
import { EmptyState } from '@/ui/EmptyState'
import type { Icon } from '@/ui/icon'
import { InPortions } from '@/ui/InPortions'
import { ListRow } from '@/ui/ListRow'
import { textTones, type Tone } from '@/ui/tones'
import { useText } from '@/ui/useText'
import { weekdayName } from '@/core/time/formatDates'
import { findCallAnalysis } from './callAnalysis'
import { CallAnalysisCard } from './CallAnalysisCard'
import { type CallLeadSummary, callsByLead, type TrackedCall } from './callFigures'

const results: Record<CallResult, { icon: Icon; tone: Tone; labelKey: string }> = {
  odebral: { icon: PhoneCall, tone: 'success', labelKey: 'lead.callAnswered' },
  nieodebral: { icon: PhoneMissed, tone: 'warning', labelKey: 'lead.callMissed' },
  oddzwoni: { icon: RotateCcw, tone: 'info', labelKey: 'lead.callCallBack' },
}

function ResultBadge({ result }: { result: CallResult }) {
  const { t } = useText()
  const { icon, tone, labelKey } = results[result] ?? results.oddzwoni
  return (
    <Badge tone={tone} icon={icon}>
      {t(labelKey)}
    </Badge>
  )
}

interface Props {
  calls: readonly TrackedCall[]
  leads: ReadonlyMap<string, LoadedLead>
  displayName: (summary: Pick<CallLeadSummary, 'leadId' | 'events'>) => string
  /** His notes are not for this viewer. */
  isHidden: (lead: LoadedLead) => boolean
  navigateToLead?: (leadId: string) => void
}

/** The clients who were called, with every call. */
export function RegistryTab({ calls, leads, displayName, isHidden, navigateToLead }: Props) {
  const { t } = useText()
  const [openId, setOpenId] = useState<string | null>(null)
  const summaries = callsByLead(calls, leads)
  if (summaries.length === 0) return <EmptyState className="panel" icon={SearchX} title={t('callTracker.noCalls')} />

  return (
    <ul className="panel overflow-clip [&>li:has(>button)]:p-3">
      <InPortions items={summaries}>
        {(summary) => {
          const { leadId, events, total, odebral, rate } = summary
          const name = displayName(summary)
          const isOpen = leadId === openId
          const facts = [
            t('callTracker.calls', { n: total }),
            `${withColon(t('callTracker.answered'))} ${odebral}`,
            `${withColon(t('callTracker.last'))} ${dataGodzinaPl(events[0].ms)}`,
          ]
          return (
            <li key={leadId}>
              <ListRow
                leading={<Avatar name={name} />}
                title={name}
                text={facts.join(' · ')}
                open={isOpen}
                onClick={() => setOpenId(isOpen ? null : leadId)}
                details={
                  <OpenedCalls
                    summary={summary}
                    showsAnalysis={!!summary.lead && !isHidden(summary.lead)}
                    navigateToLead={navigateToLead}
                  />
                }
              >
                <b
                  className={classes(
                    'num text-sm whitespace-nowrap',
                    textTones[rate >= 50 ? 'success' : rate >= 25 ? 'warning' : 'danger'],
                  )}
                >
                  {`${rate}%`}
                  <span className="sr-only">{t('callTracker.answerRate')}</span>
                </b>
                <ResultBadge result={events[0].wynik} />
              </ListRow>
            </li>
          )
        }}
      </InPortions>
    </ul>
  )
}

interface OpenedProps {
  summary: CallLeadSummary<LoadedLead>
  showsAnalysis: boolean
  navigateToLead?: (leadId: string) => void
}

function OpenedCalls({ summary: { lead, events }, showsAnalysis, navigateToLead }: OpenedProps) {
  const { t } = useText()
  return (
    <div className="grid gap-2 p-4">
      {events.map(({ id, ms, wynik, numerProby }) => {
        const analysis = showsAnalysis && wynik === 'odebral' && lead ? findCallAnalysis(lead, ms) : null
        return (
          <div key={id} className="border-b pb-2 last-of-type:border-b-0">
            <div className="flex flex-wrap items-center justify-between gap-2">
              <ResultBadge result={wynik} />
              <span className="caption num">
                {numerProby ? `${t('callTracker.attempt')} #${numerProby} · ` : ''}
                {`${weekdayName(new Date(ms).getDay(), 'short')}, ${dataGodzinaPl(ms)}`}
              </span>
            </div>
            {analysis && <CallAnalysisCard analysis={analysis} />}
          </div>
        )
      })}
      {lead && navigateToLead && (
        <div>
          <Button onClick={() => navigateToLead(lead.id)}>{t('kanban.openCard')}</Button>
        </div>
      )}
    </div>
  )
}

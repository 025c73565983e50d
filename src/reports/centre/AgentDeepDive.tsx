/*
 * Lays out one agent's report as a grid of up to four parts: the sales funnel, phone contact with
 * the weekly pace, discovered needs and the coach's panel. The figures are read from the AgentRow
 * handed in, except the office's contact rate, which arrives separately as the value to compare
 * with. No state is kept here: answers and running requests live in the ReportCoach object, which
 * is passed straight on to CoachPanel. Part gives the first three parts a common heading, while
 * CoachPanel brings its own.
 */
import type { ReactNode } from 'react'
import { RoznicaBenchmarku } from '@/ui/charts/RoznicaBenchmarku'
import { WykresTygodni } from '@/ui/charts/WykresTygodni'
import { Pairs } from '@/ui/Pairs'
import { textTones } from '@/ui/tones'
import { useText } from '@/ui/useText'
import { procentDo100 } from '../statistics'
import { CoachPanel } from './CoachPanel'
import { FigureBar } from './FigureBar'
import { actionsPerLead } from './officePanels'
import type { AgentRow } from './reportFigures'
import { contactTone, missedTone } from './reportTones'
import type { ReportCoach } from './useReportCoach'

interface Props {
  agent: AgentRow
  coach: ReportCoach
  /** The office's answered calls in percent, to compare with. */
  officeContact?: number | null
  startLabel: string
  /**
   * Adds the needs part and also switches the last funnel bar's label from the sales text to the
   * policies text.
   */
  showsNeeds?: boolean
}

/** One agent's funnel, calls, clients' needs and diagnosis. */
export function AgentDeepDive({ agent, coach, officeContact, startLabel, showsNeeds }: Props) {
  const { t } = useText('raporty')
  const { t: own } = useText('sek.ReportsView')
  // A null contact hides the whole block of pairs, the missed rate included; the weekly chart
  // under it stays.
  const { activeLeads, meetingsHeld, sales, closing, contact, missed, pacing, discoveredNeeds } = agent

  // After the first bar, which is its own measure, each funnel bar is drawn against the step
  // before it: with 20 active leads, 8 meetings held and 2 sales, the second fills 8/20 = 40% and
  // the third 2/8 = 25%. When actionsPerLead has no figure, 0 is shown.
  return (
    <div className="grid gap-x-6 gap-y-5 @2xl/area:grid-cols-2 wide:grid-cols-[repeat(auto-fit,minmax(14rem,1fr))]">
      <Part title={t('deepDiveFunnel')}>
        <div className="flex flex-col gap-3">
          <FigureBar label={t('stageLeads')} value={activeLeads} max={activeLeads} />
          <FigureBar
            label={t('stageMeetings', { p: procentDo100(meetingsHeld, activeLeads) })}
            value={meetingsHeld}
            max={activeLeads}
            tone="teal"
          />
          <FigureBar
            label={showsNeeds ? t('stagePolicies', { p: closing }) : t('stageSales', { p: closing })}
            value={sales}
            max={meetingsHeld}
            tone="success"
          />
          <Pairs pairs={[[t('engagement'), `${actionsPerLead(agent) ?? 0} ${t('actionsPerLead')}`]]} />
        </div>
      </Part>
      <Part title={t('deepDiveContact')}>
        {contact !== null && (
          <Pairs
            className="mb-3"
            pairs={[
              [
                t('phoneAnswer'),
                <span key="contact" className="inline-flex items-center gap-2">
                  <RoznicaBenchmarku value={contact} bench={{ avg: officeContact, label: t('officeAverage') }} />
                  <b className={textTones[contactTone(contact)]}>{`${contact}%`}</b>
                </span>,
              ],
              [t('noShowRate'), <b key="missed" className={textTones[missedTone(missed)]}>{`${missed}%`}</b>],
            ]}
          />
        )}
        <p className="caption">{t('weeklyPace')}</p>
        <WykresTygodni data={[pacing.w1, pacing.w2, pacing.w3, pacing.w4]} />
      </Part>
      {showsNeeds && (
        <Part title={t('deepDiveNeeds')}>
          <Pairs
            pairs={[
              [own('potrzebaZdrowie'), discoveredNeeds.health],
              [own('potrzebaWypadki'), discoveredNeeds.accident],
              [own('potrzebaZycie'), discoveredNeeds.life],
              [own('potrzebaFirma'), discoveredNeeds.business],
            ]}
          />
        </Part>
      )}
      <CoachPanel agent={agent} coach={coach} startLabel={startLabel} />
    </div>
  )
}

/**
 * The min-w-0 lets a part become narrower than its content inside the grid, so a long word or a
 * wide chart does not stretch the column.
 */
function Part({ title, children }: { title: string; children: ReactNode }) {
  return (
    <div className="min-w-0">
      <h4 className="mb-2 text-sm font-semibold">{title}</h4>
      {children}
    </div>
  )
}

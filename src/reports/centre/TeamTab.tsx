import { ChevronDown } from 'lucide-react'
import { getAgentColor } from '@/core/people/people'
import { withColon } from '@/core/texts/text'
import { Avatar } from '@/ui/Avatar'
import { Badge } from '@/ui/Badge'
import { classes } from '@/ui/classes'
import { EmptyState } from '@/ui/EmptyState'
import { useText } from '@/ui/useText'
import { AgentDeepDive } from './AgentDeepDive'
import { AlertList } from './AlertList'
import { type AgentRow, liczbaPl } from './reportFigures'
import type { ReportTabProps } from './reportTab'

/** The agents one by one. */
export function TeamTab({ data: { figures }, coach, selected, onSelect }: ReportTabProps) {
  const { t } = useText('raporty')
  return (
    <div className="flex flex-col gap-3">
      <AlertList title={t('anomaliesTitle')} alerts={figures.alerts} />
      {figures.agents.length === 0 && <EmptyState className="panel" title={t('noAgents')} />}
      {figures.agents.map((agent) => {
        const isOpen = agent.email === selected
        return (
          <section key={agent.email} className="panel">
            <button
              type="button"
              aria-expanded={isOpen}
              onClick={() => onSelect(isOpen ? null : agent.email)}
              className="flex w-full items-center gap-3 rounded-[inherit] p-4 text-left hover:bg-fill"
            >
              <AgentSummary agent={agent} />
              <ChevronDown className={classes('flex-none text-muted transition', isOpen && 'rotate-180')} />
            </button>
            {isOpen && (
              <div className="animate-appear border-t p-4">
                <AgentDeepDive agent={agent} coach={coach} startLabel={t('launch')} />
              </div>
            )}
          </section>
        )
      })}
    </div>
  )
}

function AgentSummary({ agent }: { agent: AgentRow }) {
  const { t } = useText('raporty')
  const { t: own } = useText('sek.ReportsView')
  const { name, email, activeLeads, calls, meetingsHeld, meetingsFailed, contact, closing, missed } = agent
  const facts = [
    `${activeLeads} ${t('leadCount')}`,
    `${withColon(t('phones'))} ${calls}`,
    `${t('meetings')} ${meetingsHeld}/${meetingsFailed}`,
    contact !== null && `${t('answerRate')} ${contact}%`,
    `${t('closing')} ${closing}%`,
  ]

  return (
    <>
      <Avatar name={name} color={getAgentColor(email)} />
      <span className="min-w-0 flex-1">
        <span className="flex flex-wrap items-center gap-1.5">
          <b className="font-semibold wrap-anywhere">{name}</b>
          {missed > 40 && meetingsFailed > 2 && <Badge tone="warning">{own('noShow')}</Badge>}
          {agent.isIdle && <Badge tone="danger">{t('typeInfo')}</Badge>}
          {agent.isTop && <Badge tone="success">{own('top')}</Badge>}
        </span>
        <span className="caption block">{facts.filter(Boolean).join(' · ')}</span>
      </span>
      <span className="num text-right">
        <b className="block font-semibold whitespace-nowrap">{`${liczbaPl(agent.premium)} PLN`}</b>
        <span className="caption">{`${agent.sales} ${t('sales')}`}</span>
      </span>
    </>
  )
}

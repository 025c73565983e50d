/*
 * Switches between two states for one agent: a button that asks the coach, and the answer once
 * there is one. Both the answer and the busy mark are looked up by the agent's e-mail in the
 * shared ReportCoach, so the panel holds nothing itself and several agents can have answers side
 * by side.
 */
import { Sparkles } from 'lucide-react'
import { hasAi } from '@/core/settings'
import { Button } from '@/ui/Button'
import { useText } from '@/ui/useText'
import type { AgentRow } from './reportFigures'
import type { AgentCoachAnswer, ReportCoach } from './useReportCoach'

interface Props {
  agent: AgentRow
  coach: ReportCoach
  startLabel: string
}

/** One agent's diagnosis, or the button that asks for it. */
export function CoachPanel({ agent, coach, startLabel }: Props) {
  const { t } = useText('raporty')
  const answer = coach.answers[agent.email]
  // Without AI the panel renders nothing, even if an answer is present.
  if (!hasAi) return null

  // The result of ask is not used here; the answer is expected to turn up in coach.answers. The
  // refresh button only drops the old answer and sends no new question, so asking again takes a
  // click on the start button.
  return (
    <div>
      <h4 className="mb-2 text-sm font-semibold">{t('coachTitle')}</h4>
      {answer ? (
        <>
          <CoachAnswer answer={answer} />
          <Button size="sm" className="mt-2" onClick={() => coach.drop(agent.email)}>
            {t('coachRefresh')}
          </Button>
        </>
      ) : (
        <>
          <Button
            icon={Sparkles}
            busy={coach.running[agent.email]}
            onClick={() => void coach.ask(agent.email, agent, agent.contact)}
          >
            {startLabel}
          </Button>
          <p className="caption mt-1.5">{t('coachAIPeriod')}</p>
        </>
      )}
    </div>
  )
}

function CoachAnswer({ answer }: { answer: AgentCoachAnswer }) {
  const { t } = useText('sek.ReportsView')
  return (
    <div className="grid gap-1.5 text-sm wrap-anywhere">
      <p>
        <b>{t('problem')}</b> {answer.diagnosis}
      </p>
      <p>
        <b>{t('akcjaNaJutro')}</b> {answer.actionPlan}
      </p>
    </div>
  )
}

import { useState } from 'react'
import { parseAiJson, promptLanguageSuffix } from '@/core/ai/aiText'
import { translate } from '@/core/texts/text'
import { errorMessage } from '@/core/texts/userError'
import { aiAnswerText, postAi } from '@/platform/aiGateway'
import { procentDo100 } from '../statistics'
import type { TeamTotals } from './reportFigures'

export interface AgentCoachAnswer {
  diagnosis: string
  bottleneck: string
  actionPlan: string
}

/** Stands for the whole office among the agents' e-mails. */
export const officeKey = 'team'

interface CoachedFigures extends TeamTotals {
  name: string
}

export interface ReportCoach {
  answers: Readonly<Record<string, AgentCoachAnswer | undefined>>
  running: Readonly<Record<string, boolean | undefined>>
  ask: (key: string, figures: CoachedFigures, contact: number | null) => Promise<void>
  drop: (key: string) => void
}

/** A model may answer with a list or an object where a text was asked for. */
export function naTekst(value: unknown): string {
  if (value === null || value === undefined) return ''
  return typeof value === 'object' ? Object.values(value).map(naTekst).join(' ') : String(value)
}

function promptFor(key: string, figures: CoachedFigures, contact: number | null): string {
  const { name, activeLeads, calls, meetingsHeld, meetingsFailed, sales, hibernatedPipeline } = figures
  const whom = key === officeKey ? 'cały zespół' : `agenta ${name}`
  const data = [
    `Leady: ${activeLeads}`,
    `Tel: ${calls}`,
    `Spotkania: ${meetingsHeld}/${meetingsFailed}`,
    `Sprzedaże: ${sales}`,
    `Konwersja: ${procentDo100(sales, meetingsHeld)}%`,
    `Kontaktowalność: ${contact ?? 'brak'}%`,
    `Pipeline uśpiony: ${Math.round(hibernatedPipeline)} PLN`,
  ]
  return (
    `Jesteś dyrektorem sprzedaży ubezpieczeń i analizujesz ${whom}. Pisz konkretnie i podawaj liczby.\n` +
    `${data.join(', ')}.\n` +
    'Zwróć wyłącznie JSON z kluczami: "diagnosis" (problem w jednym lub dwóch zdaniach, z liczbami), ' +
    '"bottleneck" (trzy lub cztery słowa), "actionPlan" (jeden konkretny krok na jutro).' +
    promptLanguageSuffix('the JSON keys')
  )
}

async function diagnose(prompt: string): Promise<AgentCoachAnswer> {
  const { ok, status, answer } = await postAi({
    provider: 'anthropic',
    geminiPayload: {
      contents: [{ parts: [{ text: prompt }] }],
      generationConfig: { responseMimeType: 'application/json' },
    },
  })
  if (!ok) throw new Error(`Status ${status}`)
  const { diagnosis, bottleneck, actionPlan } = parseAiJson<Record<string, unknown>>(aiAnswerText(answer))
  return { diagnosis: naTekst(diagnosis), bottleneck: naTekst(bottleneck), actionPlan: naTekst(actionPlan) }
}

/** A short diagnosis of one agent or of the office. The answers live as long as the screen. */
export function useReportCoach(): ReportCoach {
  const [answers, setAnswers] = useState<ReportCoach['answers']>({})
  const [running, setRunning] = useState<ReportCoach['running']>({})

  async function ask(key: string, figures: CoachedFigures, contact: number | null) {
    setRunning((others) => ({ ...others, [key]: true }))
    const answer = await diagnose(promptFor(key, figures, contact)).catch((error: unknown) => {
      console.warn('[Reports coach]', errorMessage(error))
      return {
        diagnosis: translate('sek.ReportsView.analizaChwilowoNiedostepna'),
        bottleneck: translate('sek.ReportsView.blad'),
        actionPlan: translate('sek.ReportsView.sprobujPonownieZaChwile'),
      }
    })
    setAnswers((others) => ({ ...others, [key]: answer }))
    setRunning((others) => ({ ...others, [key]: false }))
  }

  return { answers, running, ask, drop: (key) => setAnswers((others) => ({ ...others, [key]: undefined })) }
}

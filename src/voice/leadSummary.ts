import { aiModels } from '@/core/ai/aiText'
import { toHistoryArray } from '@/core/leads/leadHistory'
import { leadPath } from '@/core/database/paths'
import type { Lead } from '@/core/records/lead'
import type { AdviserOf } from '@/core/records/user'
import { translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import { nowIso } from '@/core/time/today'
import { readAnalysis } from '@/leads/card/analysis/storedAnalysis'
import { fetchFullLead } from '@/leads/leadData'
import { callAiGateway } from '@/platform/aiGateway'
import { AiRefusal } from '@/platform/aiRefusal'
import { db, updateDocument } from '@/platform/database'
import { loadTranslation } from '@/platform/language'
import { leadSummaryPrompt } from './prompts/leadSummaryPrompt'

interface Deps {
  adviserOf: AdviserOf
  setAiToast: SetToast
}

/** Stores the AI's sales analysis on the lead. The button that awaits it shows that it is at work. */
export async function handleGenerateAiSummary({ adviserOf, setAiToast }: Deps, lead: Lead | null): Promise<void> {
  if (!lead) return
  // An analysis of placeholders would replace the agent's, and one of the real history would give it away.
  if (lead.isMaskedByRodo) return setAiToast({ type: 'info', message: translate('sek.aiNotatki.daneChronione') })
  try {
    const whole = (lead._fromIndex && (await fetchFullLead(db, lead.id))) || lead
    const options = { model: aiModels.precise, expectJson: true, about: [whole] }
    const adviser = adviserOf(whole)
    await loadTranslation(adviser.language)
    const aiSummary = await callAiGateway(leadSummaryPrompt(whole, adviser), options)
    const { score: given = 0, next_move: step, opener } = readAnalysis(aiSummary ?? '') ?? {}
    // A refusal may fill one field, or each of them with the same sentence. That is asked for where nothing is known.
    const isKnown = toHistoryArray(whole.history).some(({ type, deleted }) => type !== 'system' && !deleted)
    if (!aiSummary || !step || !opener || (isKnown && step === opener)) throw new Error('Brak analizy w odpowiedzi')
    const score = Math.round(given)
    await updateDocument(db, leadPath(lead.id), {
      aiSummary,
      aiSummaryDate: nowIso(),
      isAiJSON: true,
      leadScore: score,
    })
    setAiToast({ type: 'success', message: translate('sek.aiNotatki.analizaGotowa', { score }) })
  } catch (error) {
    if (error instanceof AiRefusal) return
    console.error('Błąd AI:', error)
    setAiToast({ type: 'error', message: translate('app.toastAnalysisError') })
  }
}

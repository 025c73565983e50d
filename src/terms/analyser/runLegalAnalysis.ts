import type { Stored } from '@/core/database/documents'
import type { AktPrawny } from '@/core/records/terms'
import { translate } from '@/core/texts/text'
import type { Database } from '@/platform/database'
import { legalPrompt } from './analyserPrompts'
import { asText } from './askAnalyzerAi'
import { type Asked, askForObject, type Outcome, runSafely, shortestQuestion } from './runOwuAnalysis'
import { buildLegalContext, searchLegalActs } from './searchLegalActs'

export interface LegalAnalysisResult {
  answer: string
  details: string
  citations: string[]
}

/** Without a chosen act all are searched. */
export async function runLegalAnalysis(
  db: Database,
  { acts, chosenAct, ...asked }: Asked & { acts: readonly Stored<AktPrawny>[]; chosenAct: string },
  onStep: (text: string) => void,
): Promise<Outcome<LegalAnalysisResult> | null> {
  const { question } = asked
  if (question.trim().length < shortestQuestion) return null
  const searched = chosenAct ? [chosenAct] : acts.map(({ id }) => id)
  if (searched.length === 0) return { notice: translate('owuAnalyzer.toastLegalNoActs') }
  return runSafely(async () => {
    onStep(translate('owuAnalyzer.loadingStep1'))
    const context = buildLegalContext(await searchLegalActs(db, searched, question), acts)
    onStep(translate('owuAnalyzer.loadingStep2'))
    const said = await askForObject(legalPrompt(context, question), asked, 'Błędny JSON z AI (Prawo):')
    if (!said) return null
    const { answer, details, citations } = said
    const result = {
      answer: asText(answer) || translate('owuAnalyzer.analysisDone'),
      details: asText(details),
      citations: Array.isArray(citations) ? citations.map(asText).filter(Boolean) : [],
    }
    return { said, result }
  })
}

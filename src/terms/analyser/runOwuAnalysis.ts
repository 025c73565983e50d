import { clientsNamedWithIllness } from '@/core/ai/personalData'
import type { LeadFields } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import { failureText } from '@/core/texts/userError'
import type { ProduktKatalogu } from '../catalogue'
import { type AnalysedSide, battlePrompt, singlePrompt } from './analyserPrompts'
import { type AnswerFields, askAnalyzerAi, asText, readAnswer } from './askAnalyzerAi'
import { documentationOf, type TermsLibrary } from './searchTerms'

export const shortestQuestion = 5

export type AnalysisMode = 'single' | 'battle'
export type ProductBase = 'individual' | 'group'

/** An empty `productId` means all products of the insurer. */
export interface ChosenSide {
  company: string
  productId: string
}

export interface Asked {
  question: string
  /** Whom it may name. */
  leads?: readonly LeadFields[]
}

export interface OwuQuestion extends Asked {
  mode: AnalysisMode
  base: ProductBase
  a: ChosenSide
  b: ChosenSide
  catalogue: readonly ProduktKatalogu[]
  /** The products among which an insurer's are searched. */
  scope: readonly ProduktKatalogu[]
}

export interface OwuAnalysisResult {
  answer: string
  details: string
  warning: string
  winner: string
}

/** `notice` is the sentence to show for a run that gave no result. */
export type Outcome<Result> = { result: Result; said: AnswerFields } | { notice: string }

/** What was said, as it can be shown: only texts. */
export function owuResultOf({ answer, details, warning, winner }: AnswerFields): OwuAnalysisResult {
  return { answer: asText(answer), details: asText(details), warning: asText(warning), winner: asText(winner) }
}

export async function buildProductDocumentation(
  library: TermsLibrary,
  { company, productId }: ChosenSide,
  { catalogue, scope, question }: OwuQuestion,
): Promise<string> {
  if (!company) return ''
  const products = productId
    ? catalogue.filter(({ id }) => id === productId)
    : scope.filter((product) => product.company === company && product.tresc !== false)
  return documentationOf(library, products, question)
}

export async function runOwuAnalysis(
  library: TermsLibrary,
  asked: OwuQuestion,
  onStep: (text: string) => void,
): Promise<Outcome<OwuAnalysisResult> | null> {
  if (asked.question.trim().length < shortestQuestion || !asked.a.company) return null
  return runSafely(async () => {
    onStep(translate('owuAnalyzer.loadingStep1'))
    const side = async (chosen: ChosenSide): Promise<AnalysedSide> => ({
      label: labelOf(chosen, asked.catalogue),
      documentation: await buildProductDocumentation(library, chosen, asked),
    })
    const base = asked.base === 'group' ? 'PRODUKTY GRUPOWE' : 'PRODUKTY INDYWIDUALNE'
    const a = await side(asked.a)
    const prompt =
      asked.mode === 'battle'
        ? battlePrompt(a, await side(asked.b), base, asked.question)
        : singlePrompt(a, base, asked.question)

    onStep(translate('owuAnalyzer.loadingStep2'))
    const said = await askForObject(prompt, asked, 'Błędny JSON z AI:')
    if (!said) return null
    const result = owuResultOf(said)
    return {
      said,
      result: {
        ...result,
        answer: result.answer || translate('owuAnalyzer.analysisDone'),
        warning: result.warning || translate('owuAnalyzer.noRemarks'),
      },
    }
  })
}

function labelOf({ company, productId }: ChosenSide, catalogue: readonly ProduktKatalogu[]): string {
  const product = productId && catalogue.find(({ id }) => id === productId)
  return `${company} (${product ? product.name : 'Wszystkie'})`
}

/** The answer depends on an illness, but not on who has it. */
export async function askForObject(
  prompt: string,
  { question, leads }: Asked,
  complaint: string,
): Promise<AnswerFields | null> {
  const text = await askAnalyzerAi(prompt, clientsNamedWithIllness(question, leads))
  const said = readAnswer(text)
  if (!said) console.error(complaint, text)
  return said
}

/** Null stands for an answer that could not be read. */
export async function runSafely<Result>(
  run: () => Promise<{ result: Result; said: AnswerFields } | null>,
): Promise<Outcome<Result>> {
  try {
    return (await run()) ?? { notice: translate('owuAnalyzer.toastDataError') }
  } catch (error) {
    console.error('[OwuAnalyzerView]', error)
    return { notice: failureText(error, translate('owuAnalyzer.toastConnectionError')) }
  }
}

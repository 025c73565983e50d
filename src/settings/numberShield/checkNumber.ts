// Who is behind a number that called, as the AI judges it from the web.
import { aiLanguageRule, parseAiJson } from '@/core/ai/aiText'
import { httpLink } from '@/core/texts/links'
import { callerPhoneKey } from '@/core/contact/phoneNumbers'
import { section } from '@/core/texts/text'
import { errorMessage } from '@/core/texts/userError'
import { aiAnswerText, type AiGatewayResponse, postAi } from '@/platform/aiGateway'

/**
 * One list serves both as the type of a verdict and as the lookup that tells at run time whether
 * the model's word is known.
 */
const verdicts = ['SAFE', 'SPAM', 'DANGEROUS', 'NEUTRAL'] as const

interface Judgement {
  verdict: (typeof verdicts)[number]
  /** 1 to 10; 0 when there is no judgement. */
  riskScore: number
  owner: string
  activityType: string
  reportsCount: string
  summary: string
}

export interface WebPage {
  title: string
  url: string
}

export interface NumberCheck extends Judgement {
  foundSources: WebPage[]
  directLinks: WebPage[]
}

const text = section('spamShield')
const searchingModel = 'gemini-3-flash-preview'

/**
 * Measures the key, not the typed text, so signs do not count: '+48 601-234-567' gives 601234567,
 * nine digits. The panel uses this to hold back entries too short to look up.
 */
export function isCheckable(typed: string): boolean {
  return callerPhoneKey(typed).length >= 3
}

/** Never fails: a failure is a result that says so. */
export async function handleCheckSpamNumber(typed: string): Promise<NumberCheck> {
  const digits = callerPhoneKey(typed)
  // Built before the try, so a failed check can offer it too. The %22 on both sides are encoded
  // quotation marks, which ask for the exact number.
  const directLinks = [{ title: text('searchByHand'), url: `https://www.google.com/search?q=%22${digits}%22` }]
  try {
    const contents = [{ parts: [{ text: promptFor(digits) }] }]
    const geminiPayload = { contents, tools: [{ google_search: {} }], generationConfig: { temperature: 0 } }
    const { ok, answer } = await postAi({ model: searchingModel, geminiPayload }, { isSearch: true })
    // Thrown inside the try on purpose: the catch below turns the server's reason into the
    // summary.
    if (!ok) throw new Error(answer.error ?? text('aiError'))
    // The sources come from the search metadata, not from the model's own text, so an address it
    // merely wrote down is not listed.
    return { ...readJudgement(aiAnswerText(answer)), foundSources: sourcesOf(answer), directLinks }
  } catch (error) {
    console.error('Błąd skanera:', error)
    const summary = text('failed', { reason: errorMessage(error) })
    // The dashes keep a failure apart from the "no reports" texts that readJudgement fills in.
    const unknown = { verdict: 'NEUTRAL', riskScore: 0, activityType: '—', reportsCount: '—' } as const
    return { ...unknown, owner: text('connectionError'), summary, foundSources: [], directLinks }
  }
}

/**
 * The JSON keys asked for here must match the fields readJudgement reads. Only a nine-digit number
 * is regrouped: 601234567 is also given as 601 234 567, while a shorter one is repeated unchanged.
 */
function promptFor(digits: string): string {
  return `Jesteś systemem weryfikacji numerów telefonów „TARCZA KELVO”.
Sprawdź numer ${digits} (zapisywany też jako ${digits.replace(/^(\d{3})(\d{3})(\d{3})$/, '$1 $2 $3')}).
Przeszukaj serwisy z opiniami o numerach, fora, zgłoszenia nękania, listy telemarketerów, ogłoszenia i wizytówki firm.
Ustal, kto dzwoni: firma, instytucja, telemarketer, oszust czy osoba prywatna. Policz niezależne zgłoszenia. Niczego nie zmyślaj.

Werdykty:
- DANGEROUS: oszustwo, podszywanie się pod bank albo kuriera
- SPAM: nachalny telemarketing, powtarzające się skargi na nękanie
- SAFE: znana, legalnie działająca firma albo instytucja
- NEUTRAL: za mało danych

Zwróć wyłącznie JSON:
{"verdict": "SAFE|SPAM|DANGEROUS|NEUTRAL", "riskScore": liczba od 1 do 10, "owner": "kto stoi za numerem albo Nieznany", "activityType": "rodzaj działalności", "reportsCount": "liczba zgłoszeń albo brak", "summary": "dwa lub trzy zdania dla agenta"}${aiLanguageRule()}`
}

/** What the model left out reads as "nothing known". An answer without any judgement is none. */
function readJudgement(answer: string): Judgement {
  const given = readJson(answer)
  // Takes text and numbers and treats other types as absent: 14 becomes '14', an object becomes
  // ''. A count of 0 becomes '0', which is not empty and so is kept.
  const said = (field: keyof Judgement) =>
    ['string', 'number'].includes(typeof given[field]) ? String(given[field]) : ''
  // The match is exact, so 'spam' in small letters is unknown; with a summary present such an
  // answer becomes NEUTRAL.
  const verdict = verdicts.find((known) => known === given.verdict)
  if (!verdict && !said('summary')) throw new Error(text('aiError'))
  // A riskScore of 15 becomes 10, -2 becomes 0, and text that is no number also gives 0.
  return {
    verdict: verdict ?? 'NEUTRAL',
    riskScore: Math.min(Math.max(Number(said('riskScore')) || 0, 0), 10),
    owner: said('owner') || text('unknownOwner'),
    activityType: said('activityType') || text('noActivity'),
    reportsCount: said('reportsCount') || text('noReports'),
    summary: said('summary') || text('noReputation'),
  }
}

/**
 * A null or unparsable answer becomes an empty object, which readJudgement then rejects for lack
 * of verdict and summary.
 */
function readJson(answer: string): Record<string, unknown> {
  try {
    return parseAiJson<Record<string, unknown> | null>(answer) ?? {}
  } catch (error) {
    console.warn('Błąd parsowania JSON', error)
    return {}
  }
}

/**
 * Missing metadata gives an empty list. Filtering comes after httpLink, which leaves no address
 * for entries such as 'javascript:x'.
 */
function sourcesOf({ candidates }: AiGatewayResponse): WebPage[] {
  return (candidates?.[0]?.groundingMetadata?.groundingChunks ?? [])
    .map(({ web }) => ({ title: web?.title || text('untitledSource'), url: httpLink(web?.uri) }))
    .filter(({ url }) => url)
}

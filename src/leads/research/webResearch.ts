// A business profile of a client from what the web says about him.
import { aiLanguageRule } from '@/core/ai/aiText'
import { changesEntry } from '@/core/leads/changesEntry'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { leadPath } from '@/core/database/paths'
import { cleanPhone, phoneDigits } from '@/core/contact/phoneNumbers'
import type { Lead, LeadFields } from '@/core/records/lead'
import { section, translate } from '@/core/texts/text'
import { type AiGatewayRequest, aiAnswerText, postAi } from '@/platform/aiGateway'
import { callFunction, type CallResult } from '@/platform/callFunction'
import { arrayUnion, type Database, runTransaction, updateDocument } from '@/platform/database'
import { flatText } from '../forms/fillNewLead'

interface WebResult {
  title: string
  description: string
  url: string
}

/** A model's answer: any field may be missing. */
export interface ResearchAnalysis {
  found?: boolean
  /** 1 to 10 */
  confidenceScore?: number
  identityVerification?: string
  financialStatus?: string
  lifestyle?: string
  facts?: string[]
  strategy?: string
  crmUpdate?: { companyName?: string; nip?: string; exactAddress?: string }
  sources: Pick<WebResult, 'title' | 'url'>[]
}

const text = section('sek.wywiadKlienta')
const resultCount = 8
const shownSources = 3
const shownFault = 100

/** Throws the reason when there is no analysis. `goal` is what the agent wants to know. */
export async function handleAnalyzeResearch(lead: Lead, goal = ''): Promise<ResearchAnalysis> {
  const results = await searchWeb(researchQuery(lead))
  const geminiPayload: AiGatewayRequest['geminiPayload'] = {
    contents: [{ parts: [{ text: researchPrompt(lead, results, goal) }] }],
    generationConfig: { responseMimeType: 'application/json', temperature: 0.1 },
  }
  const reply = await postAi({ provider: 'anthropic', geminiPayload }, { isSearch: true })
  if (!reply.ok) {
    const reason = reply.answer.error || translate('sek.aiFlags.funkcjaNieskonfigurowana')
    throw new Error(text('bladAnalizy', { blad: reason.slice(0, shownFault) }))
  }
  const answer = aiAnswerText(reply.answer)
  if (!answer) throw new Error(text('raportNieprzetworzony'))
  return { ...readAnalysis(answer), sources: results.slice(0, shownSources).map(({ title, url }) => ({ title, url })) }
}

export function researchQuery({ name, address, phone, companyName, nip }: Lead): string {
  const city = (address?.split(',').at(-1) ?? '').replace(/[\d-]/g, '').trim()
  const words =
    companyName || nip
      ? [companyName, nip, city, 'KRS CEIDG NIP']
      : [`"${name ?? ''}"`, city, 'KRS CEIDG', phone && `"${phoneDigits(cleanPhone(phone))}"`]
  return words.filter(Boolean).join(' ')
}

async function searchWeb(query: string): Promise<WebResult[]> {
  const reply = await callFunction<{ web: { results: WebResult[] } }>('searchBrave', { query, count: resultCount })
  if (!reply.ok) throw new Error(text('bladWyszukiwarki', { blad: (await refusalText(reply)).slice(0, shownFault) }))
  if (!reply.answer.success) throw new Error(text('bladOdczytuWynikow'))
  const results = reply.answer.web?.results ?? []
  if (results.length === 0) throw new Error(text('brakSladow'))
  return results
}

async function refusalText({ answer, response }: CallResult<object>): Promise<string> {
  return answer.error ?? (await response.text())
}

function researchPrompt({ name, companyName, phone }: Lead, results: readonly WebResult[], goal: string): string {
  const found = results.map(({ title, description }) => `ZNAJDŹISKO: [${title}] - ${description}`).join('\n\n')
  return `Jesteś analitykiem wywiadu gospodarczego (OSINT). Z publicznych wyników wyszukiwania złóż profil biznesowy kontaktu.
KONTAKT: ${name ?? ''}. FIRMA: ${companyName || 'nieznana'}. TELEFON: ${phoneDigits(phone) || 'nieznany'}.

${found}
${goal ? `\nCEL AGENTA: ${goal}\n` : ''}
Opieraj się tylko na wynikach. Gdy nic nie wskazuje na działalność biznesową, napisz, że to profil prywatny.
Zwróć czysty JSON bez markdown:
{"found": true, "confidenceScore": 1-10, "identityVerification": "kim lub czym jest kontakt", "financialStatus": "skala i potencjał biznesu", "lifestyle": "profil zawodowy", "facts": ["krótki fakt"], "marketplaceInsights": {"activeAds": "", "historicalAds": "", "locationContext": ""}, "strategy": "jedno zdanie na otwarcie rozmowy", "crmUpdate": {"companyName": "", "nip": "", "exactAddress": ""}}
Pola w crmUpdate wypełnij tylko wtedy, gdy są w wynikach.${aiLanguageRule()}`
}

export function readAnalysis(answer: string): Omit<ResearchAnalysis, 'sources'> {
  const json = answer.slice(answer.indexOf('{'), answer.lastIndexOf('}') + 1)
  if (!json.startsWith('{')) throw new Error(text('raportBezStruktury'))
  try {
    return withTexts(JSON.parse(json))
  } catch {
    throw new Error(text('raportNieczytelny'))
  }
}

function withTexts({ facts, crmUpdate, confidenceScore, ...rest }: ResearchAnalysis): ResearchAnalysis {
  const texts = (record: object) =>
    Object.fromEntries(Object.entries(record).map(([name, value]) => [name, flatText(value)]))
  return {
    ...texts(rest),
    confidenceScore: Number(confidenceScore) || 0,
    facts: Array.isArray(facts) ? facts.map((fact) => flatText(fact)) : [],
    crmUpdate: texts(crmUpdate ?? {}),
    sources: [],
  }
}

/** What was found of his company; null without one. */
export function companyDataOf({ crmUpdate }: ResearchAnalysis): LeadFields | null {
  const { companyName, nip, exactAddress: address } = crmUpdate ?? {}
  if (!companyName && !nip) return null
  return Object.fromEntries(Object.entries({ companyName, nip, address }).filter(([, value]) => value))
}

/** The history keeps what stood there. */
export function saveCompanyData(db: Database, leadId: string, data: LeadFields, email: string): Promise<void> {
  return runTransaction(db, async (tx) => {
    const stored = await tx.find<LeadFields>(leadPath(leadId))
    const entry = stored && changesEntry(stored, data, email)
    if (entry) tx.update(leadPath(leadId), { ...data, history: arrayUnion(entry) })
  })
}

export function saveResearchNote(
  db: Database,
  leadId: string,
  email: string,
  analysis: ResearchAnalysis,
): Promise<void> {
  const { confidenceScore = '?', financialStatus = '', identityVerification = '', strategy = '', facts = [] } = analysis
  const note = [
    '🕵️‍♂️ WYNIK ŚLEDZTWA (OSINT)',
    `Ocena Ryzyka: ${confidenceScore}/10`,
    `Status: ${financialStatus}`,
    `Profil: ${identityVerification}`,
    `Strategia: ${strategy}`,
    '',
    'USTALENIA:',
    ...facts.map((fact) => `- ${fact}`),
  ].join('\n')
  return updateDocument(db, leadPath(leadId), { history: arrayUnion(makeHistoryEntry('note', note, email)) })
}

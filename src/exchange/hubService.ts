// The client's one door to the leads exchange. What screens call here never rejects: a failure is an answer.
import { exchangeLeadId } from '@/core/leads/marketLeads'
import type { LeadGieldy, SaldoGieldy } from '@/core/records/exchange'
import { leadHubFunctionsBase } from '@/core/settings'
import { translate } from '@/core/texts/text'
import { errorCode, errorMessage, UserError } from '@/core/texts/userError'
import { idToken } from '@/platform/accounts/currentAccount'
import { callFunction, explainOffline } from '@/platform/callFunction'

export type Outcome<Answer = object> = ({ success: true } & Answer) | { success: false; error: string; kod?: string }

/** Throws the sentence to show. */
export async function callLeadHub<Answer = object>(
  endpoint: string,
  body?: object,
  method: 'GET' | 'POST' = 'POST',
): Promise<Partial<Answer>> {
  const { ok, status, answer } = await callFunction<Answer & { kod: string }>(endpoint, body, {
    method,
    baseUrl: leadHubFunctionsBase,
  }).catch((error: unknown) => {
    throw errorCode(error) === 'auth/user-token-expired'
      ? new UserError(translate('sek.hubService.niezalogowany'))
      : explainOffline(error)
  })
  if (ok && answer.success === true) return answer
  const sentence = answer.error || translate('sek.hubService.bladGieldy', { kod: status })
  throw Object.assign(new UserError(sentence), { code: answer.kod ?? '' })
}

export async function outcomeOf<Answer extends object>(request: Promise<Answer>): Promise<Outcome<Answer>> {
  try {
    return { ...(await request), success: true }
  } catch (error) {
    return { success: false, error: errorMessage(error), kod: errorCode(error) }
  }
}

export type MarketListener = (leads: readonly LeadGieldy[], error: string | null) => void

const marketPollIntervalMs = 120_000
const listeners = new Set<MarketListener>()
let lastLeads: readonly LeadGieldy[] = []
let timer: ReturnType<typeof setInterval> | undefined

/** Asks anew what is on offer, for all screens that show it. */
export async function refreshMarketLeads(): Promise<readonly LeadGieldy[]> {
  let failure: string | null = null
  try {
    const { leady } = await callLeadHub<{ leady: LeadGieldy[] }>('gieldaLeady', undefined, 'GET')
    lastLeads = Array.isArray(leady) ? leady : []
  } catch (error) {
    failure = errorMessage(error)
    console.error('[GIEŁDA] Nie udało się pobrać listy leadów:', failure)
  }
  for (const listener of listeners) listener(lastLeads, failure)
  return lastLeads
}

/** However many screens show what is on offer, it is asked for once every two minutes, and when one joins. */
export function subscribeMarketLeads(listener: MarketListener): () => void {
  listeners.add(listener)
  if (lastLeads.length > 0) listener(lastLeads, null)
  void refreshMarketLeads()
  timer ??= setInterval(() => void refreshMarketLeads(), marketPollIntervalMs)
  return () => {
    listeners.delete(listener)
    if (listeners.size > 0) return
    clearInterval(timer)
    timer = undefined
  }
}

/** He pays no other price than the one he was shown, in PLN. */
export function buyLeadAction(leadId: string, agentName: string, cena: number): Promise<Outcome<{ cena?: number }>> {
  return outcomeOf(callLeadHub<{ cena: number }>('gieldaKup', { leadId, agentName, cena }))
}

/** The exchange locks the client until it has decided. Throws the sentence to show. */
export function fileComplaint(leadId: string, powod: string, notatka: string): Promise<object> {
  return callLeadHub('gieldaReklamacja', { leadId: exchangeLeadId(leadId), powod, notatka })
}

export interface Wallet extends SaldoGieldy {
  /** What he has paid for contacts, without what was refunded. */
  wydano: number
  /** What his sold leads have brought him so far. */
  zarobiono: number
  /** The figures are then unknown, and zero. */
  error?: string
}

export async function getAgentMarketBalanceRozbicie(): Promise<Wallet> {
  try {
    const options = { withoutSignIn: true, headers: { 'X-Agent-Token': await idToken() } }
    const { ok, status, answer } = await callFunction<Omit<Wallet, 'saldo'> & { balance: number }>(
      'hubGetAgentBalance',
      {},
      options,
    )
    if (!ok) throw new Error(answer.error ?? `HTTP ${status}`)
    const { balance = 0, wlasne = balance, premia = 0, wydano = 0, zarobiono = 0 } = answer
    return { saldo: balance, wlasne, premia, wydano, zarobiono }
  } catch (error) {
    return { saldo: 0, wlasne: 0, premia: 0, wydano: 0, zarobiono: 0, error: errorMessage(error) }
  }
}

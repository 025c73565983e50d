// What every report counts on: whose a lead and a sale are, how many calls there were, how a month will end.
import type { Sale } from '@/core/policies/sales'
import type { CallEvent, FormerSales, Lead } from '@/core/records/lead'
import type { Stored } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { isOwnLead } from '@/core/leads/leadAccess'
import { formerSalesId } from '@/core/database/paths'
import { officeIdOf } from '@/core/people/roles'
import { minutaMs, msPerDay } from '@/core/time/days'
import { poczatekDnia, zakresMiesiaca } from '@/core/time/periods'
import { type Moment, odczytajCzasMs } from '@/core/time/readTimes'
import { addLocalDays } from '@/core/time/today'
import { dniRoboczeMiedzy } from '@/core/time/workingDays'
import { eventsOf, salesTo } from './leadDigest'
import { withoutBroughtAlong } from './withoutBroughtAlong'
import { isWithin, type Okres } from './team/periods'

/** Someone of an office, as its figures need him. */
export interface OsobaBiura {
  id: string
  email: string
  name: string
  role: string
  orgId: string
  createdAt?: string | null
  /** His account is switched off. */
  isBlocked?: boolean
  blockedAt?: string
}

/** From where on a figure is good, and from where on it is average. `noShow` and `cykl` are better when lower. */
export const progiBenchmarkow = {
  kontaktowalnosc: { dobry: 40, sredni: 28 },
  konwersja: { dobry: 25, sredni: 15 },
  noShow: { dobry: 20, sredni: 35 },
  cykl: { dobry: 14 },
} as const

// People

export interface PeopleIndex<P> {
  poUid: ReadonlyMap<string, P>
  /** By e-mail in small letters. */
  poMailu: ReadonlyMap<string, P>
}

export function indeksLudzi<P extends { id: string; email?: string | null }>(people: readonly P[]): PeopleIndex<P> {
  return {
    poUid: new Map(people.map((person) => [person.id, person])),
    poMailu: new Map(people.map((person) => [toLowerTrimmed(person.email), person])),
  }
}

/** A lead that names its owner's uid is nobody else's, whatever e-mail stands beside it. */
export function osobaLeada<P>(
  lead: Pick<Lead, 'agentUid' | 'agentEmail'>,
  { poUid, poMailu }: PeopleIndex<P>,
): P | undefined {
  return lead.agentUid ? poUid.get(lead.agentUid) : poMailu.get(toLowerTrimmed(lead.agentEmail))
}

// Sales

type Client = Pick<Lead, 'agentUid' | 'agentEmail' | 'orgId' | 'cameFrom'>

/** Whoever has the client now, and in whichever office. */
export function personWhoSold<P>({ seller }: Sale, client: Client, people: PeopleIndex<P>): P | undefined {
  return seller ? people.poUid.get(seller) : osobaLeada(client, people)
}

/**
 * Which colleague sold it, in the figures of an office. Null for one who has left: only the office's total holds that
 * sale. Undefined for one that is not the office's.
 */
export function sellerOf<P>(
  sale: Sale,
  client: Client,
  people: PeopleIndex<P>,
  orgId: string | null | undefined,
): P | null | undefined {
  return soldInOffice(orgId)(sale, client) ? (personWhoSold(sale, client, people) ?? null) : undefined
}

/** What somebody sold before he brought the client into this office is his alone. Of some sales only the day is known. */
function isOfOffice({ time }: Sale, { cameFrom }: Client): boolean {
  if (!cameFrom) return true
  const came = Date.parse(cameFrom.at)
  return time >= came || (time === poczatekDnia(time) && time === poczatekDnia(came))
}

export type SaleFilter = (sale: Sale, client: Client) => boolean

export function isSaleOf({ uid, email }: { uid: string; email: string }): SaleFilter {
  return ({ seller }, client) => (seller ? seller === uid : isOwnLead(client, { uid, email }))
}

/** To a client without an adviser, by somebody who has left. */
export function isSaleOfNobody(people: PeopleIndex<unknown>): SaleFilter {
  return (sale, client) => !osobaLeada(client, people) && !personWhoSold(sale, client, people)
}

export function soldInOffice(orgId: string | null | undefined): SaleFilter {
  return (sale, client) => officeIdOf(client) === officeIdOf({ orgId }) && isOfOffice(sale, client)
}

/**
 * With what is known of clients who are a colleague's now, or whom the exchange has taken. A sale that a client's own record
 * tells of is not added.
 */
export function withFormerSales(leads: readonly Lead[], former: readonly Stored<FormerSales>[] = []): readonly Lead[] {
  if (former.length === 0) return leads
  const known = new Map(leads.map((lead) => [lead.id, lead]))
  const isTold = ({ id, seller }: Stored<FormerSales>) => {
    const lead = known.get(id.slice(0, -formerSalesId('', seller).length))
    return lead && salesTo(lead).some((sale) => sale.seller === seller)
  }
  return [...leads, ...withoutBroughtAlong(former, leads).filter((sales) => !isTold(sales))]
}

/** Not what `withFormerSales` adds, which tells of sales alone. */
export function isClientRecord(lead: Lead | FormerSales): boolean {
  return !('seller' in lead)
}

/** Both ends belong to the period. */
export function salesWithin(lead: Lead, od: number, doMs: number): Sale[] {
  return salesTo(lead).filter(({ time }) => time >= od && time <= doMs)
}

export function czasUtworzenia(lead: Pick<Lead, 'createdAt' | 'dateAdded'>): number | null {
  return odczytajCzasMs(lead.createdAt ?? lead.dateAdded)
}

const longestCycleDays = 365

/** From the first day of a lead to its sale; longer than a year it says nothing about the work done. */
export function cyklSprzedazyDni(lead: Lead, { time }: Sale): number | null {
  const created = czasUtworzenia(lead)
  if (created === null) return null
  const days = Math.round((time - created) / msPerDay)
  return days >= 0 && days <= longestCycleDays ? days : null
}

// Numbers

export function sredniaZaokraglona(values: readonly number[]): number | null {
  return values.length > 0 ? Math.round(values.reduce((sum, value) => sum + value, 0) / values.length) : null
}

/** Whole per cent; more than 100 where the part is greater. */
export function procentZaokraglony(part: number, whole: number): number {
  return whole > 0 ? Math.round((part / whole) * 100) : 0
}

/** For rates that are drawn as bars. */
export function procentDo100(part: number, whole: number): number {
  return Math.min(100, procentZaokraglony(part, whole))
}

// Calls

interface CallTime {
  leadId: string
  ms: number
}

/** Whose call it counts as, and who made it, by e-mail. */
export type LoggedCall = CallTime & Pick<CallEvent, 'agentEmail' | 'performedBy'>

/** That of a client's history. */
export interface NotedCall extends CallTime {
  author?: string
  /** The client's adviser. */
  agentEmail?: string
  /** Whether its author then belonged to the client's office. Earlier ones don't tell. */
  isFromOffice?: boolean
}

export function callNotesOf(lead: Lead, period: Okres, agentEmail = lead.agentEmail): NotedCall[] {
  return eventsOf(lead)
    .filter(({ ms, entry }) => entry.type === 'call' && isWithin(ms, period))
    .map(({ ms, entry }) => ({
      ...{ leadId: lead.id, ms, author: entry.user, agentEmail },
      ...(entry.orgId && { isFromOffice: entry.orgId === officeIdOf(lead) }),
    }))
}

/** Without those from before he was brought into the office that has him now. */
export function callNotesInOffice(lead: Lead, { od, do: end }: Okres, agentEmail?: string): NotedCall[] {
  return callNotesOf(lead, { od: Math.max(od, Date.parse(lead.cameFrom?.at ?? '') || od), do: end }, agentEmail)
}

const sameCallMs = 30 * minutaMs

/**
 * How many calls of a period are whose, by e-mail in small letters; also of people who have left. A call can stand in the
 * log and in the client's history: a note near a logged call of that client tells of it, whoever made it. Any other is its
 * author's, or the adviser's for whom he calls, unless it comes from another office, as do those of a colleague who has
 * left since: his clients may go on being his.
 */
export function policzTelefony(
  logged: readonly LoggedCall[],
  notes: readonly NotedCall[],
  people: readonly string[],
  period: Okres,
): ReadonlyMap<string, number> {
  const counts = new Map(people.map((email) => [toLowerTrimmed(email), 0]))
  /** Of whoever has left, his last logged call: until then he was certainly here. */
  const lastHere = new Map([...counts.keys()].map((email) => [email, Infinity]))
  for (const { agentEmail, ms } of logged) {
    const agent = toLowerTrimmed(agentEmail)
    counts.set(agent, 0)
    lastHere.set(agent, Math.max(lastHere.get(agent) ?? ms, ms))
  }
  const add = (email: string, ms: number) => {
    if (ms <= (lastHere.get(email) ?? -Infinity)) counts.set(email, counts.get(email)! + 1)
  }
  const loggedTimes = new Map<string, number[]>()
  const callsFor = new Set<string>()
  for (const { leadId, ms, agentEmail, performedBy } of logged) {
    const agent = toLowerTrimmed(agentEmail)
    if (isWithin(ms, period)) add(agent, ms)
    callsFor.add(`${toLowerTrimmed(performedBy)} ${agent}`)
    const times = loggedTimes.get(leadId)
    if (times) times.push(ms)
    else loggedTimes.set(leadId, [ms])
  }

  for (const { leadId, ms, author, agentEmail, isFromOffice } of notes) {
    if (!isWithin(ms, period) || loggedTimes.get(leadId)?.some((time) => Math.abs(time - ms) <= sameCallMs)) continue
    const [writer, agent] = [toLowerTrimmed(author), toLowerTrimmed(agentEmail)]
    const caller = !writer || callsFor.has(`${writer} ${agent}`) ? agent : writer
    if (isFromOffice && caller) counts.set(caller, (counts.get(caller) ?? 0) + 1)
    else add(caller, ms)
  }
  return counts
}

// Forecast

export interface MonthForecast {
  /** The premium of a working day so far. */
  dzienna: number
  /** The premium at the month's end, at this pace. */
  prognoza: number
  zostaloDni: number
  /** Working days from the 1st, today included. */
  minioneDni: number
}

/** Every Monday to Friday counts, holidays too. */
export function prognozaMiesiaca(premium: number, now: Moment = Date.now()): MonthForecast {
  const month = zakresMiesiaca(now)
  const minioneDni = dniRoboczeMiedzy(month.od, now)
  const tomorrow = addLocalDays(now, 1)
  const zostaloDni = tomorrow.getTime() > month.do ? 0 : dniRoboczeMiedzy(tomorrow, month.do)
  const perDay = minioneDni > 0 ? premium / minioneDni : 0
  return {
    dzienna: Math.round(perDay),
    prognoza: Math.round(premium + perDay * zostaloDni),
    zostaloDni,
    minioneDni,
  }
}

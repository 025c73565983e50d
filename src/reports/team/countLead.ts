/*
 * Adds one client to the running figures of a person: his stage, contacts, meetings, history and
 * renewals, and separately his sales and his source. The counting functions change the result or
 * map they are given and return nothing, so a lead passed twice is counted twice. countLead leaves
 * sales out; countSale and countSource expect them worked out by the caller. The periods come
 * ready in the rules, so the counts share one set of bounds and one `teraz`.
 */
import { etapLejka, historyTypeLabel, isMeetingWithClient, statusSprzedana } from '@/core/leads/leadVocabulary'
import { isContact, statusFromHistory } from '@/core/leads/leadHistory'
import { isHiddenFromManager, nazwaKlientaZOchrona } from '@/core/leads/maskLead'
import { normalizujTowarzystwo } from '@/core/policies/insurers'
import { policiesToRenew } from '@/core/policies/renewals'
import { premiumOf, type Sale } from '@/core/policies/sales'
import type { Lead } from '@/core/records/lead'
import { msPerDay } from '@/core/time/days'
import { parsujDate } from '@/core/time/readTimes'
import { localDateKey } from '@/core/time/today'
import { eventsOf, type NotedEvent, ostatniKontakt } from '../leadDigest'
import { meetingDay, spotkaniaWOkresie } from '../meetingsInPeriod'
import { czasUtworzenia } from '../statistics'
import { isWithin, type ResultPeriods } from './periods'
import type { WynikOsoby } from './personResults'

export interface Viewer {
  email?: string | null
}

export interface CountingRules {
  periods: ResultPeriods
  /** The office shows its managers a client's notes and full name only once he has bought. */
  ochrona: boolean
  viewer: Viewer
}

export interface LeadSource {
  nazwa: string
  klienci: number
  sprzedane: number
  skladka: number
}

const shownTextLength = 140
/**
 * Clients with these statuses are left out of the thirty-day count in countNeglect.
 */
const nobodySpokeTo = ['Niezainteresowany', 'Brak kontaktu']

/**
 * Null loses to any number. At least one side must be a number, or the result would be -Infinity.
 */
const newer = (one: number | null, other: number | null) => Math.max(one ?? -Infinity, other ?? -Infinity)

export function noteActivity(wynik: WynikOsoby, ms: number): void {
  wynik.ostatniaAktywnosc = newer(wynik.ostatniaAktywnosc, ms)
}

/** Monday is 0; null at the weekend. */
export function workdayPlace(weekday: number): number | null {
  // Takes the numbers of getDay, where Sunday is 0: Monday 1 gives place 0, Friday 5 gives place
  // 4.
  return weekday >= 1 && weekday <= 5 ? weekday - 1 : null
}

export function countLead(wynik: WynikOsoby, lead: Lead, rules: CountingRules): void {
  const { periods } = rules
  const created = czasUtworzenia(lead)
  const contact = ostatniKontakt(lead)

  wynik.klienci++
  if (isWithin(created, periods.doTeraz)) wynik.nowi++
  if (created !== null && created >= periods.lejekOd) {
    // The funnel is cumulative: a client at stage 2 adds one to places 2, 1 and 0, so a place
    // counts those who came at least that far. A negative stage adds nothing.
    for (let stage = etapLejka(lead.status); stage >= 0; stage--) wynik.lejek[stage]++
  }

  if (contact !== null) noteActivity(wynik, contact)
  countMeetings(wynik, lead, periods)
  countHistory(wynik, lead, rules)
  countWeekMeetings(wynik, lead, periods)
  countRenewals(wynik, lead, contact, rules)
  if (lead.status !== statusSprzedana) countNeglect(wynik, lead, created, contact, periods.teraz)
}

export function countMeetings(wynik: WynikOsoby, lead: Lead, { doTeraz, teraz }: ResultPeriods): void {
  // Counts clients, not meetings: three held in the period still add one. A client with both kinds
  // adds one to each figure.
  const { odbyte, nieodbyte } = spotkaniaWOkresie(lead, doTeraz.od, doTeraz.do, teraz)
  if (odbyte) wynik.spotkania++
  if (nieodbyte) wynik.spotkaniaNieodbyte++
}

/** What each source of the clients of these twelve months has brought. */
export function countSource(
  lead: Lead,
  sales: readonly Sale[],
  sources: Map<string, LeadSource>,
  { rok }: ResultPeriods,
): void {
  const created = czasUtworzenia(lead)
  if (created === null || created < rok.od) return
  const nazwa = lead.source?.trim() || 'Bez źródła'
  // Colleagues write "Targi" and "targi".
  const key = nazwa.toLowerCase()
  // The first spelling met becomes the shown name, while later ones only find the same key.
  const source = sources.get(key) ?? { nazwa, klienci: 0, sprzedane: 0, skladka: 0 }
  sources.set(key, source)
  const ofYear = sales.filter(({ time }) => isWithin(time, rok))
  source.klienci++
  // A client with two policies counts once as sold, but both premiums are added.
  if (ofYear.length > 0) source.sprzedane++
  for (const { premium } of ofYear) source.skladka += premium
}

/**
 * The periods overlap, so the conditions stand side by side: on 18 March a sale of 2 February
 * belongs to the previous month, to its part up to the same day and to the year.
 */
export function countSale(wynik: WynikOsoby, lead: Lead, sale: Sale, periods: ResultPeriods): void {
  const { policy, time, premium } = sale
  wynik.sprzedaneWszystkie++
  wynik.ostatniaSprzedaz = newer(wynik.ostatniaSprzedaz, time)
  wynik.pierwszaSprzedaz = Math.min(wynik.pierwszaSprzedaz ?? Infinity, time)

  if (isWithin(time, periods.doTeraz)) {
    addSale(wynik, premium)
    addInsurer(wynik.towarzystwa, policy?.insurer, premium)
    addTo(wynik.produkty, policy?.policyCategory || policy?.product || lead.policyType, premium)
  }
  if (isWithin(time, periods.poprzedni)) addSale(wynik.poprzedni, premium)
  if (isWithin(time, periods.poprzedniDoDnia)) addSale(wynik.poprzedniDoDnia, premium)
  // The check comes first because it keeps the index inside the trend; place 0 is the month in
  // which `rok` begins.
  if (isWithin(time, periods.rok)) wynik.trend[monthsBetween(periods.rok.od, time)] += premium
}

function addSale(sales: { skladka: number; polisy: number }, skladka: number): void {
  sales.skladka += skladka
  sales.polisy++
}

/**
 * Spellings with the same normalized key share one sum. Each sale adds its spelling, repeats
 * included, so the list also shows how often each was used.
 */
function addInsurer(insurers: WynikOsoby['towarzystwa'], name: string | undefined, premium: number): void {
  const key = normalizujTowarzystwo(name)
  const { nazwy, skladka } = insurers.get(key) ?? { nazwy: [], skladka: 0 }
  insurers.set(key, { nazwy: [...nazwy, name?.trim() || 'Inne'], skladka: skladka + premium })
}

function addTo(amounts: Map<string, number>, name: string | undefined, amount: number): void {
  const key = name?.trim() || 'Inne'
  amounts.set(key, (amounts.get(key) ?? 0) + amount)
}

/**
 * Calendar months, whatever the days: from 30 April 2025 to 1 March 2026 it is 12 + 2 - 3 = 11.
 */
function monthsBetween(from: number, to: number): number {
  const first = new Date(from)
  const last = new Date(to)
  return (last.getFullYear() - first.getFullYear()) * 12 + last.getMonth() - first.getMonth()
}

function countHistory(wynik: WynikOsoby, lead: Lead, { periods, ochrona, viewer }: CountingRules): void {
  const klient = nazwaKlientaZOchrona(lead, ochrona)
  // Depends on the office's protection and on who looks, whereas the name above depends on the
  // protection and the lead alone.
  const hidesNotes = ochrona && isHiddenFromManager(lead, viewer)

  for (const event of eventsOf(lead)) {
    const { ms, entry, what } = event
    // Stands before the contact test, so a mail that isContact turns down is counted here but not
    // listed below.
    if (isWithin(ms, periods.doTeraz) && what.includes('mail')) wynik.emaile++
    // The negated comparison also drops a time that is NaN, which `<` would let through.
    if (!isContact(entry, what) || !(ms >= periods.dzialaniaOd)) continue
    const typ = what.includes('mail') ? 'email' : entry.type || 'note'
    wynik.dzialania.push({
      typ,
      opis: historyTypeLabel(typ),
      tresc: shownText(event, hidesNotes),
      ms,
      leadId: lead.id,
      klient,
    })
  }
}

/** A manager follows a client's path of statuses even where he may not read the notes. */
function shownText({ entry: { type, content } }: NotedEvent, hidesNotes: boolean): string {
  const text = content ?? ''
  if (!hidesNotes) return text.slice(0, shownTextLength)
  // With hidden notes, any other entry still appears in the list of actions, but with an empty
  // text.
  return type === 'status' ? (statusFromHistory(text) ?? '') : ''
}

function countWeekMeetings(wynik: WynikOsoby, lead: Lead, periods: ResultPeriods): void {
  for (const meeting of lead.meetings ?? []) {
    // Counts single meetings, unlike countMeetings, so two with one client on the same day add
    // two.
    if (!meeting.completed || meeting.deleted || !isMeetingWithClient(meeting)) continue
    const ms = meetingDay(meeting)
    const place = isWithin(ms, periods.tydzien) ? workdayPlace(new Date(ms).getDay()) : null
    if (place !== null) wynik.tydzien[place]++
  }
}

function countRenewals(
  wynik: WynikOsoby,
  lead: Lead,
  contact: number | null,
  { periods, ochrona }: CountingRules,
): void {
  const { od, do: end } = periods.odnowienia
  for (const { policy, endDate } of policiesToRenew(lead, localDateKey(od), localDateKey(end))) {
    if (policy.zPaneluKlienta) continue
    // No contact at all is taken as -Infinity, which is always long ago, so such a client is
    // marked as without contact.
    wynik.odnowienia.push({
      leadId: lead.id,
      klient: nazwaKlientaZOchrona(lead, ochrona),
      koniec: parsujDate(endDate)!,
      skladka: premiumOf(policy, lead),
      towarzystwo: policy.insurer ?? '',
      bezKontaktu: isLongAgo(contact ?? -Infinity, 30, periods.teraz),
    })
  }
}

function countNeglect(
  wynik: WynikOsoby,
  { status }: Lead,
  created: number | null,
  contact: number | null,
  teraz: number,
): void {
  // A client whose time of creation is unknown is not counted, as his waiting cannot be measured.
  if (status === 'Nowy' && contact === null && created !== null && isLongAgo(created, 3, teraz)) wynik.czekaNaKontakt++
  // Without a contact the time runs from the creation. So a "Nowy" client who is 31 days old and
  // was not contacted is in both figures.
  const lastTime = contact ?? created
  if (lastTime !== null && !nobodySpokeTo.includes(status ?? '') && isLongAgo(lastTime, 30, teraz)) {
    wynik.bezKontaktu30++
  }
}

function isLongAgo(ms: number, days: number, teraz: number): boolean {
  // Strictly earlier: exactly thirty days ago is not yet long ago. Days here are spans of fixed
  // length, not calendar days.
  return ms < teraz - days * msPerDay
}

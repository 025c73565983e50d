// How a listing reads: its price, place, age and description.
import { marketAutoDescPrefix } from '@/core/leads/marketLeads'
import { parseLooseNumber, readMoney, typedMoney } from '@/core/amounts/readAmounts'
import type { LeadGieldy } from '@/core/records/exchange'
import type { Lead } from '@/core/records/lead'
import { intlLocale, translate } from '@/core/texts/text'
import { minutaMs } from '@/core/time/days'
import { type Moment, odczytajCzasMs } from '@/core/time/readTimes'
import type { Tone } from '@/ui/tones'

const usualPrice = 50

/** In PLN. A listing without a price costs the usual one. */
export function marketPrice({ basePrice }: LeadGieldy): number {
  return readMoney(basePrice) || usualPrice
}

const townsByVoivodeship: readonly [towns: readonly string[], voivodeship: string][] = [
  [['warszawa', 'radom', 'płock'], 'Mazowieckie'],
  [['kraków', 'tarnów', 'nowy sącz'], 'Małopolskie'],
  [['wrocław', 'legnica', 'wałbrzych'], 'Dolnośląskie'],
  [['poznań', 'kalisz', 'konin'], 'Wielkopolskie'],
  [['gdańsk', 'gdynia', 'sopot'], 'Pomorskie'],
  [['katowice', 'gliwice', 'sosnowiec'], 'Śląskie'],
  [['łódź', 'piotrków'], 'Łódzkie'],
  [['szczecin', 'koszalin'], 'Zachodniopomorskie'],
  [['lublin', 'zamość', 'chełm'], 'Lubelskie'],
  [['białystok', 'łomża'], 'Podlaskie'],
  [['rzeszów', 'przemyśl', 'stalowa wola'], 'Podkarpackie'],
  [['kielce', 'ostrowiec'], 'Świętokrzyskie'],
  [['olsztyn', 'elbląg'], 'Warmińsko-Mazurskie'],
  [['bydgoszcz', 'toruń', 'włocławek'], 'Kujawsko-Pomorskie'],
  [['opole'], 'Opolskie'],
  [['zielona góra', 'gorzów'], 'Lubuskie'],
]

export function cityToVoivodeship(town: string | null | undefined): string {
  if (!town) return translate('sek.AgentMarketplace.nieokreslone')
  const name = town.toLowerCase().trim()
  return townsByVoivodeship.find(([towns]) => towns.some((one) => name.includes(one)))?.[1] ?? 'Inne'
}

export function regionOf({ region, location }: LeadGieldy): string {
  return region || cityToVoivodeship(location)
}

export interface AgeBadge {
  tekst: string
  klasa: Tone
  pilne: boolean
}

const hourMinutes = 60
const dayHours = 24
const urgentHours = 6
const momentAgoMinutes = 5

export function timeAgoBadge(date: unknown, now: Moment): AgeBadge {
  const badge = (key: string, klasa: Tone, pilne = false, n = 0) => ({ tekst: translate(key, { n }), klasa, pilne })
  const time = odczytajCzasMs(date)
  if (time === null) return badge('sek.AgentMarketplace.brakDaty', 'neutral')
  const minutes = Math.max(0, Math.floor((Number(now) - time) / minutaMs))
  if (minutes < momentAgoMinutes) return badge('sek.AgentMarketplace.przedChwila', 'success', true)
  if (minutes < hourMinutes) return badge('sek.AgentMarketplace.minTemu', 'success', true, minutes)
  const hours = Math.floor(minutes / hourMinutes)
  if (hours < dayHours) return badge('sek.AgentMarketplace.godzTemu', 'success', hours < urgentHours, hours)
  const days = Math.floor(hours / dayHours)
  return days === 1
    ? badge('sek.AgentMarketplace.wczoraj', 'warning')
    : badge('sek.AgentMarketplace.dniTemu', 'neutral', false, days)
}

export function describeMarketLead(lead: LeadGieldy): { tekst: string; cytat: boolean } {
  const report = String(lead.verifiedDesc ?? '').trim()
  if (report && !report.startsWith(marketAutoDescPrefix)) return { tekst: report, cytat: true }
  const facts = [lead.coverageScope, lead.policyGoal, typedMoney(lead.monthlyPremium)].map((fact) =>
    String(fact ?? '').trim(),
  )
  const tekst = facts.filter(Boolean).join(' · ')
  return { tekst: tekst || translate('common.noData'), cytat: false }
}

export function fullServiceLabel({ openToFullService }: LeadGieldy): string {
  if (openToFullService?.startsWith('Tak')) return translate('sek.AgentMarketplace.chceJednegoDoradcy')
  if (openToFullService?.startsWith('Może')) return translate('sek.AgentMarketplace.otwartyNaKompleksowaOpieke')
  return ''
}

export function formatMarketDate(date: unknown): string {
  if (!date) return translate('common.noData')
  const time = odczytajCzasMs(date)
  return time === null ? translate('common.unknown') : new Date(time).toLocaleDateString(intlLocale())
}

/** The listing that a bought client once was. On the oldest records a part of it stands among his data. */
export function listingOfLead(lead: Lead): LeadGieldy {
  const { id, category, region, location, verifiedDesc, message, alertNote, purchasedAt, agentUid, profession } = lead
  const { preferredContactTime, preferredMeeting, marketNote: notes, birthdate } = lead
  if (lead.marketListing) return { ...lead.marketListing, agentUid, dodanyAt: purchasedAt }
  return {
    ...{ id, category, region, location, alertNote, agentUid, profession, preferredContactTime, preferredMeeting },
    notes,
    clientAge: birthdate,
    verifiedDesc: verifiedDesc || message,
    basePrice: (lead.beforeListing ?? lead).price,
    dodanyAt: purchasedAt,
  }
}

export interface MarketFilters {
  category: string
  region: string
  priceFrom: string
  priceTo: string
  ageFrom: string
  ageTo: string
}

export const noMarketFilters: MarketFilters = {
  category: '',
  region: '',
  priceFrom: '',
  priceTo: '',
  ageFrom: '',
  ageTo: '',
}

/** A listing without a readable age fails as soon as one bound of the age is set. */
export function filterMarketLeads(leads: readonly LeadGieldy[], filters: MarketFilters): LeadGieldy[] {
  const { category, region } = filters
  const [priceFrom, priceTo] = [filters.priceFrom, filters.priceTo].map(readMoney)
  const [ageFrom, ageTo] = [filters.ageFrom, filters.ageTo].map(parseLooseNumber)
  const isWithin = (value: number | null, from: number | null, to: number | null) =>
    (from === null && to === null) || (value !== null && value >= (from ?? -Infinity) && value <= (to ?? Infinity))

  return leads.filter(
    (lead) =>
      (!category || lead.category === category) &&
      (!region || regionOf(lead) === region) &&
      isWithin(readMoney(lead.basePrice) ?? usualPrice, priceFrom, priceTo) &&
      isWithin(parseLooseNumber(lead.clientAge), ageFrom, ageTo),
  )
}

// How a claim is reported according to the terms, and what the agent hands to the insurer.
import { foldAccents } from '@/core/texts/foldText'
import { newId } from '@/core/database/ids'
import { httpLink } from '@/core/texts/links'
import type { MemberClaim } from '@/core/records/policy'
import type { DaneParametrow, PolaOwu, PoleOwu, WpisPolaOwu } from '@/core/records/terms'
import { przytnij } from '@/core/texts/textTools'
import { addDaysIso } from '@/core/time/days'
import { nextWorkingDayIso } from '@/core/time/workingDays'

/** The entries of a field that say something. */
export function wpisyPolaOwu(pole: PoleOwu | null | undefined): WpisPolaOwu[] {
  if (!pole || pole.brak || !Array.isArray(pole.wpisy)) return []
  return pole.wpisy.filter(({ wartosc, liczba }) => wartosc || typeof liczba === 'number')
}

export interface InformacjeZgloszenia {
  termin: WpisPolaOwu | null
  terminy: WpisPolaOwu[]
  sposob: WpisPolaOwu[]
  kontakt: WpisPolaOwu[]
  obowiazki: WpisPolaOwu[]
  skutek: WpisPolaOwu[]
  dokumenty: WpisPolaOwu[]
  reklamacja: WpisPolaOwu[]
  centrumAlarmowe: WpisPolaOwu[]
}

/** Null without verified terms. Of another edition than the policy's the days and duties are not the client's. */
export function informacjeZgloszeniaZOwu(
  dane: DaneParametrow | null | undefined,
  policyCategory?: string,
  isOtherEdition = false,
): InformacjeZgloszenia | null {
  if (!dane) return null
  const common: PolaOwu = dane.wspolne ?? {}
  const binding: PolaOwu = isOtherEdition ? {} : common
  const terminy = wpisyPolaOwu(binding.terminZgloszeniaSzkody)
  return {
    termin: terminy[0] ?? null,
    terminy,
    sposob: wpisyPolaOwu(common.sposobZgloszenia),
    kontakt: wpisyPolaOwu(common.kontaktLikwidacja),
    obowiazki: wpisyPolaOwu(binding.obowiazkiPoZdarzeniu),
    skutek: wpisyPolaOwu(binding.skutekNiedopelnieniaObowiazkow),
    dokumenty: wpisyPolaOwu(common.dokumentyDoWyplaty),
    reklamacja: wpisyPolaOwu(common.trybReklamacji),
    centrumAlarmowe: policyCategory === 'travel' ? wpisyPolaOwu(dane.podroz?.pola?.centrumAlarmowe) : [],
  }
}

/** How many days there are to report; 0 when the terms name none, or count in anything but days. */
export function dniNaZgloszenieZOwu(entry: WpisPolaOwu | null | undefined): number {
  const isInDays = !entry?.jednostka || /^(dni|dzien)/.test(foldAccents(entry.jednostka).trim())
  return isInDays ? Math.max(0, entry?.liczba ?? 0) : 0
}

/** The last day to report; empty when the terms name none. */
export function terminZgloszeniaZOwu(eventDay: string, entry: WpisPolaOwu | null | undefined): string {
  const days = dniNaZgloszenieZOwu(entry)
  return days > 0 ? nextWorkingDayIso(addDaysIso(eventDay, days)) : ''
}

/** Empty for an address that is none. */
export function linkDoStronyOwu(owuUrl: string | null | undefined, page?: number | null): string {
  const address = httpLink(owuUrl)
  return address && page ? `${address}#page=${page}` : address
}

/** The labels of an insurer's form, which is Polish whatever the screen's language. */
const formLabels = {
  klient: 'Ubezpieczający',
  osoba: 'Poszkodowany / ubezpieczony',
  towarzystwo: 'Towarzystwo',
  produkt: 'Produkt',
  numerPolisy: 'Numer polisy',
  data: 'Data zdarzenia',
  miejsce: 'Miejsce zdarzenia',
  rodzaj: 'Rodzaj zdarzenia',
  opis: 'Opis zdarzenia',
  kontakt: 'Kontakt',
}

type FormField = keyof typeof formLabels

/** One line for each value that is there. */
export function tekstDlaTowarzystwa(values: Partial<Record<FormField, string>>): string {
  return (Object.keys(formLabels) as FormField[])
    .map((field) => [formLabels[field], values[field]?.trim()])
    .filter(([, value]) => value)
    .map(([label, value]) => `${label}: ${value}`)
    .join('\n')
}

/** In the order in which they are offered. */
export const statusyWpisuSzkody = ['zgloszona', 'wyplacona', 'odmowa'] as const

interface NowyWpis {
  dataZdarzenia: string
  rodzaj?: string
  opis?: string
  /** Then the description tells of somebody's health and is not kept. */
  osobowa?: boolean
  towarzystwo?: string
  numerSzkody?: string
  dataZgloszenia?: string
  zglosDoData?: string
}

export function nowyWpisZPomocnika(said: NowyWpis): MemberClaim {
  const opis = said.osobowa ? '' : said.opis
  return {
    id: newId(),
    date: przytnij(said.dataZdarzenia, 10),
    type: przytnij(said.rodzaj || opis, 120),
    amount: '',
    status: 'zgloszona',
    numerSzkody: przytnij(said.numerSzkody, 60),
    dataZgloszenia: przytnij(said.dataZgloszenia, 10),
    zglosDo: przytnij(said.zglosDoData, 10),
    towarzystwo: przytnij(said.towarzystwo, 120),
    opis: przytnij(opis, 500),
    zrodlo: 'pomocnik',
  }
}

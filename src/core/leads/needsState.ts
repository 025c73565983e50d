// Whether a sale was preceded by a needs analysis, as the law asks. All days are Warsaw's.
import { daysBetweenIso } from '../time/days'
import { toLowerTrimmed } from '../contact/emails'
import { isCountedClient } from './leadVocabulary'
import type { ApprovedAnalysis, Lead } from '../records/lead'
import type { UstawieniaApk } from '../records/organization'
import { isRealOfficeId } from '../people/roles'
import { lastSale } from '../policies/sales'
import { hasMail } from '../settings'
import { currentLanguage, translate } from '../texts/text'
import { polishPlural } from '../texts/textTools'
import { warsawDate } from '../time/today'

export const dniWaznosciApk = 90

export type GrupaStanuApk = 'ok' | 'uwaga' | 'brak'

const states = {
  jest: { group: 'ok', label: 'sek.apkStan.jest', text: 'sek.apkOpis.jest' },
  druk_tu: { group: 'ok', label: 'sek.apkStan.druk_tu', text: 'sek.apkOpis.druk_tu' },
  niewyslana: { group: 'uwaga', label: 'sek.apkStan.niewyslana', text: 'sek.apkOpis.niewyslana' },
  niepewna: { group: 'uwaga', label: 'sek.apkStan.niepewna', text: 'sek.apkOpis.niepewna' },
  spisana_po: { group: 'uwaga', label: 'sek.apkStan.spisana_po', text: 'sek.apkOpis.spisana_po' },
  po_sprzedazy: { group: 'uwaga', label: 'sek.apkStan.po_sprzedazy', text: 'sek.apkOpis.po_sprzedazy' },
  nieaktualna: { group: 'brak', label: 'sek.apkStan.nieaktualna', text: 'sek.apkOpis.nieaktualna' },
  brak: { group: 'brak', label: 'sek.apkStan.brak', text: 'sek.apkOpis.brak' },
} as const

export type StanApk = keyof typeof states

/** The settings that hold for the signed-in person. */
export interface ApkUst {
  zrodlo: 'biuro' | 'konto'
  pilnuj: boolean
  uznajDrukTU: boolean
  odKiedy: string
}

type Settings = ApkUst | null | undefined
type Holder = { apk?: UstawieniaApk | null } | null

export function ustawieniaApkUzytkownika(sources: {
  orgId?: string | null
  orgData?: Holder
  profil?: Holder
}): ApkUst {
  const isOffice = isRealOfficeId(sources.orgId)
  const stored = (isOffice ? sources.orgData : sources.profil)?.apk
  return {
    zrodlo: isOffice ? 'biuro' : 'konto',
    pilnuj: stored?.pilnuj === true,
    uznajDrukTU: stored?.uznajDrukTU === true,
    odKiedy: dzienZTekstu(stored?.odKiedy),
  }
}

export function dzienZTekstu(value: string | null | undefined): string {
  return /^\d{4}-\d{2}-\d{2}/.exec(value ?? '')?.[0] ?? ''
}

export function dzienSprzedazyApk(lead: Lead | null | undefined): string {
  return lead && isCountedClient(lead) ? warsawDate(lastSale(lead)?.time) : ''
}

/** Null for a lead that is not watched. */
export function ustalStanApk(lead: Lead | null | undefined, settings: Settings): StanApk | null {
  return basisOfSale(lead, settings)?.stan ?? null
}

/** The state of a sale with the version that it rests on, which need not be the newest. */
function basisOfSale(
  lead: Lead | null | undefined,
  settings: Settings,
): { stan: StanApk; analiza: ApprovedAnalysis } | null {
  if (!settings?.pilnuj) return null
  const sale = dzienSprzedazyApk(lead)
  if (!sale || sale < settings.odKiedy) return null

  const { poprzednie = [], drukTU, ...newest } = lead?.analizaPotrzeb ?? {}
  const versions = [newest, ...poprzednie]
  const talkOf = ({ dataRozmowy }: ApprovedAnalysis) => dzienZTekstu(dataRozmowy)
  const isFresh = (day: string) => (daysBetweenIso(sale, day) ?? Infinity) <= dniWaznosciApk

  // What was approved by the day of the sale stays what he sold on, whatever has been corrected or talked over since.
  const ofSale = versions.filter((version) => talkOf(version) <= sale && isFresh(talkOf(version)))
  const inTime = ofSale.find(({ zatwierdzono }) => !zatwierdzono || warsawDate(zatwierdzono) <= sale)
  const basis = inTime ?? ofSale[0]
  if (basis) {
    // A correction that has gone out brings him the one it corrects too.
    const sent = versions.slice(0, versions.indexOf(basis) + 1)
    const wyslano = sent.find((version) => version.wyslano)?.wyslano
    const notSent = sent.some(({ mozeWyslano }) => mozeWyslano) ? 'niepewna' : 'niewyslana'
    return { stan: !inTime ? 'spisana_po' : wyslano ? 'jest' : notSent, analiza: { ...basis, wyslano } }
  }
  if (settings.uznajDrukTU && isFresh(dzienZTekstu(drukTU?.data))) return { stan: 'druk_tu', analiza: newest }
  if (!talkOf(newest)) return { stan: 'brak', analiza: newest }
  return { stan: talkOf(newest) > sale ? 'po_sprzedazy' : 'nieaktualna', analiza: newest }
}

export function grupaStanuApk(state: StanApk): GrupaStanuApk
export function grupaStanuApk(state: StanApk | null | undefined): GrupaStanuApk | null
export function grupaStanuApk(state: StanApk | null | undefined): GrupaStanuApk | null {
  return (state && states[state]?.group) || null
}

/** A watched sale whose analysis is missing, late, stale or not handed over. */
export function wymagaApk(lead: Lead | null | undefined, settings: Settings): boolean {
  const state = ustalStanApk(lead, settings)
  return state !== null && states[state].group !== 'ok'
}

export function etykietaStanuApk(state: StanApk): string {
  return translate(states[state].label)
}

export function opisStanuApk(state: StanApk): string {
  if (state === 'niewyslana' && !hasMail) return translate('sek.AnalizaPotrzeb.bezPocztyWreczWydruk')
  return translate(states[state].text, { dni: dniWaznosciApk })
}

export interface SprzedazApk<Client extends Lead = Lead> {
  lead: Client
  stan: StanApk
  dzien: string
  analiza: ApprovedAnalysis
}

/** Newest first. */
function watchedSales<Client extends Lead>(leads: readonly Client[], settings: Settings): SprzedazApk<Client>[] {
  return leads
    .flatMap((lead) => {
      const basis = basisOfSale(lead, settings)
      return basis ? { lead, ...basis, dzien: dzienSprzedazyApk(lead) } : []
    })
    .sort((a, b) => b.dzien.localeCompare(a.dzien))
}

function isInOrder({ stan }: SprzedazApk): boolean {
  return states[stan].group === 'ok'
}

function tally(sales: readonly SprzedazApk[]) {
  const count = (group: GrupaStanuApk) => sales.filter(({ stan }) => states[stan].group === group).length
  const ok = count('ok')
  const procent = sales.length > 0 ? Math.round((ok / sales.length) * 100) : null
  return { sprzedaze: sales.length, ok, uwaga: count('uwaga'), brak: count('brak'), procent }
}

/** The sales of each agent, the weakest agent first. Both ends of the period count. */
export function podsumowanieApk<Client extends Lead>(
  leads: readonly Client[],
  settings: Settings,
  period: { od?: string; do?: string } = {},
) {
  const sales = watchedSales(leads, settings).filter(
    ({ dzien }) => dzien >= (period.od || dzien) && dzien <= (period.do || dzien),
  )
  const byAgent = new Map<string, SprzedazApk<Client>[]>()
  for (const sale of sales) {
    const key = toLowerTrimmed(sale.lead.agentEmail || sale.lead.agentUid) || 'bez_agenta'
    const own = byAgent.get(key) ?? []
    own.push(sale)
    byAgent.set(key, own)
  }
  const agenci = [...byAgent]
    .map(([klucz, own]) => ({
      klucz,
      agentUid: own[0].lead.agentUid ?? '',
      ...tally(own),
      klienci: own.toSorted((a, b) => Number(isInOrder(a)) - Number(isInOrder(b))),
    }))
    .sort((a, b) => (a.procent ?? 0) - (b.procent ?? 0) || b.sprzedaze - a.sprzedaze)
  return { agenci, razem: tally(sales) }
}

export function sprzedazeDoUzupelnienia<Client extends Lead>(
  leads: readonly Client[],
  settings: Settings,
): SprzedazApk<Client>[] {
  return watchedSales(leads, settings).filter((sale) => !isInOrder(sale))
}

export function tekstLicznikaApk(n: number): string {
  const many = 'sek.Apk.sprzedazyWymagaWiele'
  const few = currentLanguage() === 'pl' ? 'sek.Apk.sprzedazeWymagajaKilka' : many
  return translate(polishPlural(n, 'sek.Apk.sprzedazWymagaJedna', few, many), { n })
}

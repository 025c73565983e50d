// The riders on a policy: which there are to choose from, which were read from a document, which the client lacks.
import type { KodSwiadczenia } from '@/core/terms/benefitCodes'
import { foldAccents } from '@/core/texts/foldText'
import { bestOf, countSharedTokens, tokenyNazwy } from '@/ui/nameSearch'
import { readMoney } from '@/core/amounts/readAmounts'
import type { DodatekPolisy, OwuOdczyt, OwuPolisy } from '@/core/records/policy'
import type { DaneParametrow } from '@/core/records/terms'
import { przytnij } from '@/core/texts/textTools'
import type { ProduktKatalogu } from './catalogue'

/** Riders that insurers commonly have, for products of which the library knows none. */
export const katalogDodatkow: readonly { nazwaKey: string; kod: KodSwiadczenia }[] = [
  { nazwaKey: 'szkody.produktOwu.og.szpitalChoroba', kod: 'pobytWSzpitaluChoroba' },
  { nazwaKey: 'szkody.produktOwu.og.szpitalNw', kod: 'pobytWSzpitaluNw' },
  { nazwaKey: 'szkody.produktOwu.og.operacje', kod: 'operacje' },
  { nazwaKey: 'szkody.produktOwu.og.powazne', kod: 'powazneZachorowanie' },
  { nazwaKey: 'szkody.produktOwu.og.nowotwor', kod: 'nowotworZlosliwy' },
  { nazwaKey: 'szkody.produktOwu.og.uszczerbek', kod: 'trwalyUszczerbekNw' },
  { nazwaKey: 'szkody.produktOwu.og.zlamania', kod: 'zlamaniaOparzenia' },
  { nazwaKey: 'szkody.produktOwu.og.smiercNw', kod: 'smiercNw' },
  { nazwaKey: 'szkody.produktOwu.og.smiercKom', kod: 'smiercWypadekKomunikacyjny' },
  { nazwaKey: 'szkody.produktOwu.og.niezdolnosc', kod: 'niezdolnoscDoPracyTrwala' },
  { nazwaKey: 'szkody.produktOwu.og.niezdolnoscCzas', kod: 'niezdolnoscDoPracyCzasowa' },
  { nazwaKey: 'szkody.produktOwu.og.smiercMalzonka', kod: 'smiercMalzonka' },
  { nazwaKey: 'szkody.produktOwu.og.smiercRodzica', kod: 'smiercRodzica' },
  { nazwaKey: 'szkody.produktOwu.og.urodzenie', kod: 'urodzenieDziecka' },
  { nazwaKey: 'szkody.produktOwu.og.osierocenie', kod: 'osierocenieDziecka' },
  { nazwaKey: 'szkody.produktOwu.og.zwolnienie', kod: 'zwolnienieZeSkladek' },
]

/** Such a rider has a daily rate, every other one a sum. */
export function czyStawkaDzienna(code: string): boolean {
  return code === 'pobytWSzpitaluChoroba' || code === 'pobytWSzpitaluNw'
}

type CodeChoice = KodSwiadczenia | readonly (readonly [RegExp, KodSwiadczenia])[]

/** The first that fits decides; within it, again the first. A death in hospital therefore counts as a hospital stay. */
const codesByName: readonly (readonly [RegExp, CodeChoice])[] = [
  [
    /szpital|hospitaliz|pobyt/,
    [
      [/^(?!.*chorob).*(wypad|nnw|nw\b)/, 'pobytWSzpitaluNw'],
      [/^/, 'pobytWSzpitaluChoroba'],
    ],
  ],
  [/operac|chirurg/, 'operacje'],
  [/nowotw|onkolog|rak\b/, 'nowotworZlosliwy'],
  [/powazn|ciezk|krytyczn|zachorowa/, 'powazneZachorowanie'],
  [/zlama|oparz/, 'zlamaniaOparzenia'],
  [
    /uszczerb|uszkodzen|inwalid/,
    [
      [/inwalid/, 'trwaleInwalidztwo'],
      [/^/, 'trwalyUszczerbekNw'],
    ],
  ],
  [
    /smierc|zgon/,
    [
      [/komunik|drogow/, 'smiercWypadekKomunikacyjny'],
      [/malzon|partner/, 'smiercMalzonka'],
      [/rodzic/, 'smiercRodzica'],
      [/dzieck/, 'smiercDziecka'],
      [/zawal|udar/, 'smiercZawalUdar'],
      [/^/, 'smiercNw'],
    ],
  ],
  [
    /niezdoln/,
    [
      [/czasow/, 'niezdolnoscDoPracyCzasowa'],
      [/egzyst/, 'niezdolnoscSamodzielnejEgzystencji'],
      [/^/, 'niezdolnoscDoPracyTrwala'],
    ],
  ],
  [/urodzen|narodzin/, 'urodzenieDziecka'],
  [/osieroc/, 'osierocenieDziecka'],
  [/skladk/, 'zwolnienieZeSkladek'],
  [/opini/, 'drugaOpiniaMedyczna'],
]

export function kodSwiadczeniaZNazwy(name: string | undefined): KodSwiadczenia | '' {
  const folded = foldAccents(name)
  const choice = codesByName.find(([words]) => words.test(folded))?.[1]
  if (typeof choice === 'string') return choice
  return choice?.find(([words]) => words.test(folded))?.[1] ?? ''
}

interface NowyDodatek {
  /** A rider that the library has as a product. */
  produkt?: Pick<ProduktKatalogu, 'id' | 'name'>
  kod?: string
  nazwa?: string
  suma?: unknown
  stawka?: unknown
  zDokumentu?: boolean
}

const longestSlug = 40

export function nowyDodatekPolisy({ produkt, suma, stawka, zDokumentu = false, ...said }: NowyDodatek): DodatekPolisy {
  const nazwa = przytnij(produkt?.name ?? said.nazwa, 160)
  const kod = said.kod || kodSwiadczeniaZNazwy(nazwa)
  const slug = foldAccents(nazwa)
    .replace(/[^a-z0-9]+/g, '-')
    .slice(0, longestSlug)
  return {
    id: produkt ? `p:${produkt.id}` : `k:${kod || slug}`,
    nazwa,
    produktId: produkt?.id ?? '',
    kod,
    suma: readMoney(suma),
    stawka: readMoney(stawka),
    zDokumentu,
  }
}

const leastShareOfName = 0.6

export function dopasujDodatkiZDokumentu(
  read: OwuOdczyt['dodatki'],
  candidates: readonly ProduktKatalogu[],
): DodatekPolisy[] {
  const riders = new Map<string, DodatekPolisy>()
  for (const { name, sum, dailyRate } of read) {
    const nazwa = name.trim()
    if (!nazwa) continue
    const tokens = tokenyNazwy(nazwa)
    const best = bestOf(candidates, (candidate) => {
      const words = tokenyNazwy(candidate.name)
      return countSharedTokens(tokens, words) / Math.max(1, Math.min(tokens.length, words.length))
    })
    const produkt = best && best.score >= leastShareOfName ? best.item : undefined
    const rider = nowyDodatekPolisy({ produkt, nazwa, suma: sum, stawka: dailyRate, zDokumentu: true })
    if (!riders.has(rider.id)) riders.set(rider.id, rider)
  }
  return [...riders.values()]
}

export interface DodatekZOwu {
  kod: string
  nazwa: string
  strona: number | null
}

/** The riders and paid options that the product's own terms name. */
export function dodatkiZParametrow(dane: DaneParametrow | null | undefined): DodatekZOwu[] {
  const byCode = new Map<string, DodatekZOwu>()
  for (const { kod, status, swiadczenie, strona } of dane?.zakresy ?? []) {
    const isExtra = status === 'umowa_dodatkowa' || status === 'opcja_za_doplata'
    if (isExtra && !byCode.has(kod)) byCode.set(kod, { kod, nazwa: swiadczenie ?? '', strona: strona ?? null })
  }
  return [...byCode.values()]
}

export interface LukaProduktu {
  nazwa: string
  kod: string
  produktId: string
}

/** Riders of the product that the client lacks. Nobody knows before the agent has said that the list is complete. */
export function brakujaceDodatki(
  owu: OwuPolisy | null | undefined,
  offered: { zBiblioteki: readonly ProduktKatalogu[]; zParametrow: readonly DodatekZOwu[] },
): LukaProduktu[] {
  if (!owu?.zatwierdzono) return []
  const riders = owu.dodatki ?? []
  const ownCodes = new Set(riders.map(({ kod }) => kod).filter(Boolean))
  const ownProducts = new Set(riders.map(({ produktId }) => produktId))

  const missing = offered.zBiblioteki
    .map(({ id, name }): LukaProduktu => ({ nazwa: name, kod: kodSwiadczeniaZNazwy(name), produktId: id }))
    .filter(({ kod, produktId }) => !ownProducts.has(produktId) && !ownCodes.has(kod))
  const fromLibrary = new Set(missing.map(({ kod }) => kod))
  const fromTerms = offered.zParametrow
    .filter(({ kod }) => !ownCodes.has(kod) && !fromLibrary.has(kod))
    .map(({ kod, nazwa }) => ({ nazwa, kod, produktId: '' }))
  return [...missing, ...fromTerms]
}

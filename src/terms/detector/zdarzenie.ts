// What has happened to a client, and which benefits that may bring.
import type { KodSwiadczenia } from '@/core/terms/benefitCodes'
import { foldAccents } from '@/core/texts/foldText'

/** In the order in which they are offered. */
export const rodzajeZdarzen = [
  'szpital',
  'operacja',
  'zlamanie',
  'uraz',
  'zachorowanie',
  'niezdolnosc',
  'zgon',
  'urodzenie',
] as const

export type RodzajZdarzenia = (typeof rodzajeZdarzen)[number]
export type PrzyczynaZdarzenia = 'choroba' | 'wypadek' | 'komunikacyjny'
/** Who the person is to the insured one. */
export type RelacjaZdarzenia = 'ubezpieczony' | 'malzonek' | 'dziecko' | 'rodzic'

export interface ZdarzenieKlienta {
  opis: string
  /** `YYYY-MM-DD` */
  data: string
  /** The name of whom it concerns. */
  osoba: string
  rodzaje: readonly RodzajZdarzenia[]
  przyczyna: PrzyczynaZdarzenia | ''
  relacja: RelacjaZdarzenia
  /** Days in hospital. */
  dni: number | null
  dniOIOM: number | null
  procentUszczerbku: string
}

/** What the agent has said; else a fracture or a burn comes of an accident, and an illness of itself. */
export function przyczynaZdarzenia({
  przyczyna,
  rodzaje,
}: Pick<ZdarzenieKlienta, 'przyczyna' | 'rodzaje'>): PrzyczynaZdarzenia | '' {
  const [isFracture, isIllness] = [rodzaje.includes('zlamanie'), rodzaje.includes('zachorowanie')]
  return przyczyna || (isFracture === isIllness ? '' : isFracture ? 'wypadek' : 'choroba')
}

export function czyWypadek(event: ZdarzenieKlienta): boolean {
  return ['wypadek', 'komunikacyjny'].includes(przyczynaZdarzenia(event))
}

export function czyZdarzenieRodziny({ relacja }: ZdarzenieKlienta): boolean {
  return relacja !== 'ubezpieczony'
}

/** They are paid to the insured person for what happens to his family. All others are for himself. */
export const kodyRodzinne: readonly KodSwiadczenia[] = [
  'smiercMalzonka',
  'smiercRodzica',
  'smiercDziecka',
  'nowotworMalzonka',
  'nowotworDziecka',
  'urodzenieDziecka',
]

const deathOfRelative = { malzonek: 'smiercMalzonka', rodzic: 'smiercRodzica', dziecko: 'smiercDziecka' } as const

function codesOfDeath(event: ZdarzenieKlienta, description: string): KodSwiadczenia[] {
  if (event.relacja !== 'ubezpieczony') return [deathOfRelative[event.relacja]]
  const codes: KodSwiadczenia[] = ['smierc']
  if (czyWypadek(event)) codes.push('smiercNw')
  if (event.przyczyna === 'komunikacyjny') codes.push('smiercWypadekKomunikacyjny')
  if (/zawal|udar/.test(description)) codes.push('smiercZawalUdar')
  return [...codes, 'osierocenieDziecka']
}

/** An illness that is named leaves the others out; without a name any may be meant. */
function codesOfIllness({ relacja }: ZdarzenieKlienta, description: string): KodSwiadczenia[] {
  if (relacja === 'dziecko') return ['nowotworDziecka', 'powazneZachorowanie']
  if (relacja === 'malzonek') return ['nowotworMalzonka', 'powazneZachorowanie']
  const isCancer = /nowotw|\brak|onkol|chemio|bialacz|chloniak|czerniak/.test(description)
  const isHeart = description.includes('zawal')
  const isStroke = description.includes('udar')
  const isUnnamed = !isCancer && !isHeart && !isStroke
  const codes: KodSwiadczenia[] = ['powazneZachorowanie']
  if (isCancer || isUnnamed)
    codes.push('nowotworZlosliwy', 'nowotworWczesneStadium', 'nowotworNawrot', 'terapieOnkologiczne')
  if (isHeart || isUnnamed) codes.push('zawalSerca', 'chorobyKardiologiczne')
  if (isStroke || isUnnamed) codes.push('udarMozgu')
  return codes
}

export function kodySwiadczenDlaRodzaju(kind: RodzajZdarzenia, event: ZdarzenieKlienta): KodSwiadczenia[] {
  const description = foldAccents(event.opis)
  switch (kind) {
    case 'szpital':
      return czyWypadek(event) ? ['pobytWSzpitaluNw', 'pobytWSzpitaluChoroba'] : ['pobytWSzpitaluChoroba']
    case 'operacja':
      return ['operacje']
    case 'zlamanie':
      return ['zlamaniaOparzenia', 'trwalyUszczerbekNw']
    case 'uraz':
      return ['trwalyUszczerbekNw', 'trwaleInwalidztwo']
    case 'zachorowanie':
      return codesOfIllness(event, description)
    case 'niezdolnosc':
      return [
        'niezdolnoscDoPracyTrwala',
        'niezdolnoscDoPracyCzasowa',
        'niezdolnoscSamodzielnejEgzystencji',
        'trwaleInwalidztwo',
        'zwolnienieZeSkladek',
      ]
    case 'zgon':
      return codesOfDeath(event, description)
    case 'urodzenie':
      return ['urodzenieDziecka']
  }
}

export function kodySwiadczenZdarzenia(event: ZdarzenieKlienta): KodSwiadczenia[] {
  return [...new Set(event.rodzaje.flatMap((kind) => kodySwiadczenDlaRodzaju(kind, event)))]
}

// Tells which product of the library a policy is, and which ones its insurer has.
import { foldAccents, foldForMatch } from '@/core/texts/foldText'
import { bestOf, countSharedTokens, tokenyNazwy } from '@/ui/nameSearch'
import {
  aliasyTowarzystwa,
  normalizujTowarzystwo,
  pisownieTowarzystwa,
  toSamoTowarzystwo,
} from '@/core/policies/insurers'
import type { PolicyCategoryId } from '@/core/records/policy'
import { type ProduktKatalogu, segmentDodatkow } from './catalogue'

type Catalogue = readonly ProduktKatalogu[]

/** What of a policy tells its product. */
export interface SzukanyProdukt {
  towarzystwo?: string
  produkt?: string
  zakres?: string
  /** Chosen by a person: no other product is looked for then. */
  owuProductId?: string
}

const leastShareOfWords = 0.5
const shortestWord = 3

function wordsOf(text: string): string[] {
  return foldForMatch(text)
    .split(' ')
    .filter((word) => word.length >= shortestWord)
}

export function dopasujProduktOwu(policy: SzukanyProdukt, catalogue: Catalogue): ProduktKatalogu | null {
  if (policy.owuProductId) return catalogue.find(({ id }) => id === policy.owuProductId) ?? null
  const policyWords = new Set(wordsOf(`${policy.produkt ?? ''} ${policy.zakres ?? ''}`))
  const ofInsurer = catalogue.filter(({ company }) => toSamoTowarzystwo(company, policy.towarzystwo))
  const best = bestOf(ofInsurer, ({ name, symbol }) => {
    const words = wordsOf(`${name} ${symbol ?? ''}`)
    const shared = words.filter((word) => policyWords.has(word)).length
    return shared / Math.max(1, Math.min(words.length, policyWords.size))
  })
  return best && best.score >= leastShareOfWords ? best.item : null
}

function byName(a: { name: string }, b: { name: string }): number {
  return a.name.localeCompare(b.name, 'pl')
}

/** Those that share most words with the query first; without words all by name. */
function rank(products: Catalogue, query: string): ProduktKatalogu[] {
  const tokens = tokenyNazwy(query)
  return products
    .map((product) => ({
      product,
      score: countSharedTokens(tokens, tokenyNazwy(`${product.name} ${product.symbol ?? ''}`)),
    }))
    .filter(({ score }) => score > 0 || tokens.length === 0)
    .sort((a, b) => b.score - a.score || byName(a.product, b.product))
    .map(({ product }) => product)
}

const isMain = ({ segment }: ProduktKatalogu) => segment !== segmentDodatkow

/** The insurer's main products. */
export function produktyTowarzystwa(catalogue: Catalogue, insurer: string | undefined, query = ''): ProduktKatalogu[] {
  const isOwn = ({ company }: ProduktKatalogu) => toSamoTowarzystwo(company, insurer)
  return rank(catalogue.filter(isMain).filter(isOwn), query)
}

/** An insurer may have taken another name since its terms joined the library, so these may be its products too. */
export function produktyInnychTowarzystw(
  catalogue: Catalogue,
  insurer: string | undefined,
  query = '',
): ProduktKatalogu[] {
  const isForeign = ({ company }: ProduktKatalogu) => !toSamoTowarzystwo(company, insurer)
  return rank(catalogue.filter(isMain).filter(isForeign), query)
}

export interface DodatkiTowarzystwa {
  /** Those written for the product, then those for any. */
  pasujace: ProduktKatalogu[]
  /** Written for other products. */
  inne: ProduktKatalogu[]
}

/** A rider may say for which product it is: "Pobyt w szpitalu (do Ochrona Plus)". */
const productNote = /\((?:do|dla)\s([^)]*)/i

export function dodatkiTowarzystwa(
  catalogue: Catalogue,
  product: ProduktKatalogu | null | undefined,
  insurer: string | undefined,
): DodatkiTowarzystwa {
  const productTokens = tokenyNazwy(product?.name)
  const riders: DodatkiTowarzystwa = { pasujace: [], inne: [] }
  for (const rider of catalogue) {
    if (rider.segment !== segmentDodatkow || !toSamoTowarzystwo(rider.company, product?.company ?? insurer)) continue
    const note = productNote.exec(rider.name)
    if (!note) riders.pasujace.push(rider)
    else if (tokenyNazwy(note[1]).some((token) => productTokens.includes(token))) riders.pasujace.unshift(rider)
    else riders.inne.push(rider)
  }
  return riders
}

export interface GrupaTowarzystwa {
  klucz: string
  /** As the library writes it most often. */
  nazwa: string
  /** Other spellings, to be shown beside it. */
  inne: string[]
  /** All spellings and aliases. */
  szukaj: string
}

const shownSpellings = 2

export function grupujTowarzystwa(catalogue: Catalogue): GrupaTowarzystwa[] {
  const namesByKey = new Map<string, string[]>()
  for (const { company } of catalogue) {
    const key = normalizujTowarzystwo(company)
    if (key) namesByKey.set(key, [...(namesByKey.get(key) ?? []), company])
  }
  return [...namesByKey]
    .map(([klucz, names]) => {
      const spellings = pisownieTowarzystwa(names)
      const [nazwa, ...others] = spellings
      return {
        klucz,
        nazwa,
        inne: others.filter((other) => foldAccents(other) !== foldAccents(nazwa)).slice(0, shownSpellings),
        szukaj: [...spellings, ...aliasyTowarzystwa(klucz)].join(' '),
      }
    })
    .sort((a, b) => a.nazwa.localeCompare(b.nazwa, 'pl'))
}

/** The segments of the library in which policies of a category are found. Other categories fit any. */
export const segmentyRodzajuPolisy: Partial<Record<PolicyCategoryId, readonly string[]>> = {
  life: ['Życie', 'Inwestycyjne'],
  health: ['Zdrowie'],
  accident: ['NNW'],
  motor: ['Komunikacja'],
  property: ['Dom'],
  travel: ['Podróże'],
  liability: ['OC'],
  business: ['Firmy', 'Kredyt kupiecki i gwarancje'],
  group: ['Życie grupowe'],
  transport: ['Firmy'],
  agri: ['Rolnictwo'],
  investment: ['Inwestycyjne', 'Życie'],
}

export function produktyWedlugRodzaju(products: Catalogue, category: string | undefined) {
  const segments = (segmentyRodzajuPolisy as Partial<Record<string, readonly string[]>>)[category ?? '']
  const fits = ({ segment }: ProduktKatalogu) => !segments || segments.includes(segment)
  return { pasujace: products.filter(fits), pozostale: products.filter((product) => !fits(product)) }
}

// All products of the library in one small document, so that nobody has to read each product's own.
import { useEffect, useState } from 'react'
import { dataPath, termsCataloguePath, termsProductsCollection } from '@/core/database/paths'
import type { KatalogOwu, PozycjaKatalogu, ProduktOwu } from '@/core/records/terms'
import { type Database, readDocument, readList, runTransaction, serverTime } from '@/platform/database'

const otherSegment = 'Inne'

/** Products of this segment are riders; all others are main products. */
export const segmentDodatkow = 'Umowy dodatkowe'

/** In the order in which they are shown everywhere. */
export const segmentyOwu: readonly string[] = [
  'Życie',
  segmentDodatkow,
  'Życie grupowe',
  'Zdrowie',
  'NNW',
  'Inwestycyjne',
  'Komunikacja',
  'Dom',
  'Podróże',
  'OC',
  'Firmy',
  'Rolnictwo',
  'Zwierzęta',
  'Bancassurance',
  'Kredyt kupiecki i gwarancje',
  otherSegment,
]

/** The catalogue itself holds no symbols. */
export type ProduktKatalogu = PozycjaKatalogu & { symbol?: string }

interface Product extends Partial<ProduktOwu> {
  id: string
}

async function readProducts(db: Database): Promise<Product[]> {
  const documents = await readList<Partial<ProduktOwu>>(db, dataPath(termsProductsCollection))
  return documents.filter(({ id }) => !id.startsWith('_'))
}

function catalogueEntry(product: Product, tresc: boolean): PozycjaKatalogu {
  return {
    id: product.id,
    name: product.name || '',
    company: product.company || '',
    segment: product.segment || otherSegment,
    grupowy: product.grupowy === true,
    status: product.status_sprzedazy || 'w_sprzedazy',
    tresc,
  }
}

/** To be called after a product was added, changed or deleted. Whether its terms can be searched is kept as it was. */
export function przebudujKatalogOwu(db: Database): Promise<PozycjaKatalogu[]> {
  return runTransaction(db, async (tx) => {
    const stored = await tx.find<Partial<KatalogOwu>>(termsCataloguePath())
    const searchable = new Set(stored?.produkty?.filter(({ tresc }) => tresc).map(({ id }) => id))
    // Read here, so that of two rebuilds at once the one that comes second knows both products.
    const products = await readProducts(db)
    const produkty = products.map((product) => catalogueEntry(product, searchable.has(product.id)))
    tx.set(termsCataloguePath(), { produkty, updatedAt: serverTime() })
    return produkty
  })
}

/** Before the first rebuild the products themselves are read. */
export async function wczytajKatalogOwu(db: Database): Promise<ProduktKatalogu[]> {
  const catalogue = await readDocument<Partial<KatalogOwu>>(db, termsCataloguePath())
  if (catalogue) return catalogue.produkty ?? []
  const products = await readProducts(db)
  return products.map((product) => ({ ...catalogueEntry(product, true), symbol: product.symbol }))
}

let searchableProducts: Promise<ProduktKatalogu[]> | undefined

/** The products whose terms can be searched, read once for the life of the page. A failure is told, and not kept. */
export function katalogOwuSzkody(db: Database): Promise<ProduktKatalogu[]> {
  searchableProducts ??= wczytajKatalogOwu(db).then(
    (products) => products.filter(({ id, tresc }) => id && tresc !== false),
    (error: unknown) => {
      searchableProducts = undefined
      throw error
    },
  )
  return searchableProducts
}

interface LoadedCatalogue {
  /** Null until they have been read. */
  katalog: ProduktKatalogu[] | null
  hasFailed: boolean
  retry: () => void
}

/** Reads nothing until it is `enabled`. */
export function useKatalogOwuSzkody(db: Database, enabled = true): LoadedCatalogue {
  const [katalog, setKatalog] = useState<ProduktKatalogu[] | null>(null)
  const [failures, setFailures] = useState(0)
  const [attempts, setAttempts] = useState(0)

  useEffect(() => {
    if (!enabled) return
    let isWanted = true
    katalogOwuSzkody(db).then(
      (products) => isWanted && setKatalog(products),
      () => isWanted && setFailures((count) => count + 1),
    )
    return () => {
      isWanted = false
    }
  }, [db, enabled, attempts])

  const hasFailed = !katalog && failures > attempts
  return { katalog, hasFailed, retry: () => setAttempts(failures) }
}

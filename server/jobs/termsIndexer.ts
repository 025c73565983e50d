// Makes the text of a product's terms searchable: of the PDF in force, and of all that was uploaded beside it.
import { createHash } from 'node:crypto'
import { orderBy, type Stored } from '@/core/database/documents'
import { termsCataloguePath, termsProductPath, termsProductsCollection } from '@/core/database/paths'
import type { FragmentOwu, KatalogOwu, PlikOwu, ProduktOwu, StronaPlikuOwu, WersjaOwu } from '@/core/records/terms'
import { runApart } from '../apart/runApart'
import type { Documents, Follower } from '../database/contract'
import type { Services } from '../services'
import { enqueue } from './frame/enqueue'
import { job } from './frame/job'
import { fetchTerms, ownFileKey } from './termsIndexer/fetchTerms'
import { storeIndex } from './termsIndexer/storeIndex'
import { noteFinding } from './termsMonitor/noteFinding'

const followProducts: Follower<Partial<ProduktOwu>> = {
  collection: `D/${termsProductsCollection}`,
  // 1: words parted at a line's end are whole.
  copyFormat: 1,
  follow({ id, before, after }, tx) {
    const isNew = !before?.do_wgrania || before.owu_url !== after?.owu_url
    if (after?.owu_url && (!before || (after.do_wgrania && isNew))) enqueue(tx, 'termsIndexer', { productId: id })
  },
}

const followUploads: Follower<PlikOwu> = {
  collection: `D/${termsProductsCollection}/*/files`,
  copyFormat: null,
  async follow({ path, before, after }, tx) {
    if (!!after?.wczytany === !!before?.wczytany) return
    const product = await tx.find<ProduktOwu>(path.slice(0, -2))
    // A new edition is indexed for its product's sake.
    const isNewEdition = !!product?.do_wgrania && product.owu_url === after?.url
    if (product && !isNewEdition) enqueue(tx, 'termsIndexer', { productId: product.id })
  },
}

export default job<{ productId: string }>({
  followers: [followProducts, followUploads],
  isSlow: true,
  async work(services) {
    const { documents, payload } = services
    const { productId } = payload
    const product = await documents.find<ProduktOwu>(termsProductPath(productId))
    if (!product) return
    const uploads = await listUploads(documents, productId)
    const address = product.owu_url || (uploads.find(({ aneks }) => !aneks) ?? uploads.at(0))?.url
    if (!address) return

    const { hash, pages } = await readTerms(services, product, uploads, address)
    const hasChanged = await storeIndex(services, productId, pages)
    await noteIndexed(documents, productId, { address, hash, hasText: pages.length > 0, hasChanged })
  },
  /** Answers still come from the edition before, so whoever approved this one decides again, also for the same address. */
  async giveUp(services) {
    const path = termsProductPath(services.payload.productId)
    const product = await services.documents.find<ProduktOwu>(path)
    if (!product?.do_wgrania) return
    const szczegoly = 'Nie udało się wczytać tego pliku. Baza Wiedzy nie zna jeszcze tego wydania.'
    await noteFinding(services, product, { typ: 'martwy_link', szczegoly })
    await services.documents.update(path, { do_wgrania: false })
  },
})

async function listUploads(documents: Documents, productId: string): Promise<Stored<PlikOwu>[]> {
  const files = await documents.list<PlikOwu>(termsProductPath(productId, 'files'), [orderBy('addedAt')])
  return files.filter(({ wczytany }) => wczytany)
}

interface Terms {
  hash: string
  pages: StronaPlikuOwu[]
}

async function readTerms(
  services: Services,
  product: Stored<ProduktOwu>,
  uploads: readonly Stored<PlikOwu>[],
  address: string,
): Promise<Terms> {
  const versions = await services.documents.list<WersjaOwu>(termsProductPath(product.id, 'wersje'))
  const current = versions.find(({ id }) => id === product.aktualnaWersjaId)
  const isOurs = uploads.some(({ url }) => url === address) || !!ownFileKey(services.settings.PUBLIC_URL, address)
  const terms = isOurs
    ? { hash: await hashOfUpload(services, uploads, address), pages: [] }
    : await readOutside(services, product.id, current, address)
  for (const upload of uploads) {
    const isInForce = upload.url === address
    if (!isInForce && versions.some(({ owu_url }) => owu_url === upload.url)) continue
    // A page link leads into the terms themselves, so an annex has no page numbers.
    for (const { content, pageNumber } of await pagesOfUpload(services, product.id, upload))
      terms.pages.push({ content, pageNumber: isInForce ? pageNumber : 0 })
  }
  return terms
}

const digest = (bytes: Buffer) => createHash('sha256').update(bytes).digest('hex')

/** Empty once the file was deleted in the console: then only its annexes are left. */
async function hashOfUpload(services: Services, uploads: readonly PlikOwu[], address: string): Promise<string> {
  return uploads.some(({ url }) => url === address) ? digest(await fetchTerms(services, address)) : ''
}

/** Another file under the address of terms that are known already, or none, is for a person to decide (`termsMonitor`). */
async function readOutside(
  services: Services,
  productId: string,
  known: WersjaOwu | undefined,
  address: string,
): Promise<Terms> {
  const isKnown = known?.zindeksowana && known.owu_url === address
  const bytes = await fetchTerms(services, address).catch((error: unknown) => {
    if (!isKnown) throw error
    return null
  })
  if (bytes && !(isKnown && known.hash && known.hash !== digest(bytes)))
    return { hash: digest(bytes), pages: await runApart('readPdfPages', bytes) }
  const chunks = await services.documents.list<FragmentOwu>(termsProductPath(productId, 'chunks'))
  const pages = chunks.filter(({ pageNumber }) => pageNumber > 0)
  return { hash: known!.hash, pages: pages.map(({ text, pageNumber }) => ({ content: text, pageNumber })) }
}

/** Those of older uploads are read once more from their PDF. */
async function pagesOfUpload(
  services: Services,
  productId: string,
  { id, url, stronyZTekstem }: Stored<PlikOwu>,
): Promise<StronaPlikuOwu[]> {
  const { documents } = services
  const file = termsProductPath(productId, 'files', id)
  const stored = await documents.list<StronaPlikuOwu>([...file, 'pages'])
  if (stronyZTekstem !== undefined) return stored.toSorted((a, b) => a.pageNumber - b.pageNumber)

  const pages = await runApart('readPdfPages', await fetchTerms(services, url))
  await documents.batch((batch) => {
    for (const page of stored) batch.delete([...file, 'pages', page.id])
    for (const page of pages) batch.set([...file, 'pages', String(page.pageNumber)], page)
    batch.update(file, { stronyZTekstem: pages.length })
  })
  return pages
}

interface Indexed {
  address: string
  hash: string
  hasText: boolean
  hasChanged: boolean
}

function noteIndexed(documents: Documents, productId: string, { address, hash, hasText, hasChanged }: Indexed) {
  return documents.transaction(async (tx) => {
    const product = await tx.find<ProduktOwu>(termsProductPath(productId))
    // Terms that were approved meanwhile have work of their own in the queue.
    if (!product || (product.owu_url && product.owu_url !== address)) return
    const versionId = product.aktualnaWersjaId || 'v1'
    const versionPath = termsProductPath(productId, 'wersje', versionId)
    const version = await tx.find<WersjaOwu>(versionPath)
    const catalogue = await tx.find<KatalogOwu>(termsCataloguePath())

    tx.set(versionPath, { ...(version ?? firstVersion(product, address)), id: undefined, hash, zindeksowana: true })
    const produkty = catalogue?.produkty.map((entry) => (entry.id === productId ? { ...entry, tresc: hasText } : entry))
    if (produkty) tx.update(termsCataloguePath(), { produkty })

    const isOtherText = hasText && (hasChanged || !version?.zindeksowana)
    // What a person has verified stays in force, and a person has the same edition read once more.
    const isVerified = product.parametry_stan === 'zweryfikowane' && !!version?.zindeksowana
    if (isOtherText && !isVerified) enqueue(tx, 'termsParameters', { productId })
    const reason = !hasText ? 'brak_tekstu' : isOtherText ? (isVerified ? 'nowy_tekst' : 'w_toku') : undefined
    tx.update(termsProductPath(productId), {
      owu_url: address,
      aktualnaWersjaId: versionId,
      do_wgrania: false,
      ...(reason && { parametry_powod: reason }),
    })
  })
}

function firstVersion({ symbol = '', createdAt }: ProduktOwu, address: string): Partial<WersjaOwu> {
  return {
    owu_url: address,
    ipid_url: '',
    kod_owu: symbol,
    data_od: '',
    data_do: '',
    status: 'aktualna',
    zrodlo: 'reczne',
    createdAt,
  }
}

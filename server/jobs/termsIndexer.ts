// Makes the text of a product's terms searchable: of the PDF in force, and of all that was uploaded beside it.
import { createHash } from 'node:crypto'
import { orderBy, type Stored } from '@/core/database/documents'
import { termsCataloguePath, termsProductPath, termsProductsCollection } from '@/core/paths'
import type { KatalogOwu, PlikOwu, ProduktOwu, StronaPlikuOwu, WersjaOwu } from '@/core/records/terms'
import { runApart } from '../apart/runApart'
import type { Documents, Follower } from '../database/contract'
import type { Services } from '../services'
import { enqueue } from './frame/enqueue'
import { job } from './frame/job'
import { fetchTerms } from './termsIndexer/fetchTerms'
import { storeIndex } from './termsIndexer/storeIndex'

const followProducts: Follower<Partial<ProduktOwu>> = {
  collection: `D/${termsProductsCollection}`,
  copyFormat: null,
  follow({ id, before, after }, tx) {
    const isNew = !before?.do_wgrania || before.owu_url !== after?.owu_url
    if (after?.do_wgrania && isNew) enqueue(tx, 'termsIndexer', { productId: id })
  },
}

const followUploads: Follower<PlikOwu> = {
  collection: `D/${termsProductsCollection}/*/files`,
  copyFormat: null,
  follow({ path, before, after }, tx) {
    if (after?.wczytany && !before?.wczytany) enqueue(tx, 'termsIndexer', { productId: path.at(-3) })
  },
}

export default job<{ productId: string }>({
  followers: [followProducts, followUploads],
  isSlow: true,
  async work(services) {
    const { documents, payload } = services
    const { productId } = payload
    const product = await documents.find<ProduktOwu>(termsProductPath(productId))
    const uploads = await listUploads(documents, productId)
    const address = product?.owu_url || uploads[0]?.url
    if (!product || !address) return

    const { hash, pages } = await readTerms(services, productId, uploads, address)
    const hasChanged = await storeIndex(services, productId, pages)
    await noteIndexed(documents, productId, { address, hash, hasText: pages.length > 0, hasChanged })
  },
})

async function listUploads(documents: Documents, productId: string): Promise<Stored<PlikOwu>[]> {
  const files = await documents.list<PlikOwu>(termsProductPath(productId, 'files'), [orderBy('addedAt')])
  return files.filter(({ wczytany }) => wczytany)
}

async function readTerms(
  services: Services,
  productId: string,
  uploads: readonly Stored<PlikOwu>[],
  address: string,
): Promise<{ hash: string; pages: StronaPlikuOwu[] }> {
  const { documents } = services
  const bytes = await fetchTerms(services, address)
  const hash = createHash('sha256').update(bytes).digest('hex')
  const isUploaded = uploads.some(({ url }) => url === address)
  const pages = isUploaded ? [] : await runApart('readPdfPages', bytes)
  for (const { id, url } of uploads) {
    const stored = await documents.list<StronaPlikuOwu>(termsProductPath(productId, 'files', id, 'pages'))
    // A page link leads into the terms themselves, so an annex has no page numbers.
    for (const { content, pageNumber } of stored.toSorted((a, b) => a.pageNumber - b.pageNumber))
      pages.push({ content, pageNumber: url === address ? pageNumber : 0 })
  }
  return { hash, pages }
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
    tx.update(termsProductPath(productId), { owu_url: address, aktualnaWersjaId: versionId, do_wgrania: false })
    const produkty = catalogue?.produkty.map((entry) => (entry.id === productId ? { ...entry, tresc: hasText } : entry))
    if (produkty) tx.update(termsCataloguePath(), { produkty })
    if (hasText && (hasChanged || !version?.zindeksowana)) enqueue(tx, 'termsParameters', { productId })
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

// What the super administrator does with products and their documents. Each step is told to `log`.
import { serverTime } from '@/core/database/documents'
import { newId } from '@/core/ids'
import { dataPath, storagePath, termsProductPath, termsProductsCollection } from '@/core/paths'
import type { StronaPlikuOwu } from '@/core/records/terms'
import { addDocument, type Database, deleteDocument, runBatch } from '@/platform/database'
import { uploadFile } from '@/platform/files'
import { openPdf } from '@/platform/pdfText'
import type { ProductBase } from '../analyser/runOwuAnalysis'
import { przebudujKatalogOwu } from '../catalogue'

export type Log = (line: string) => void

interface NewProduct {
  company: string
  name: string
  base: ProductBase
  segment: string
}

/** Does nothing without an insurer and a name. */
export async function dodajProduktOwu(db: Database, { company, name, base, segment }: NewProduct, log: Log) {
  if (!company.trim() || !name.trim()) return
  const isGroup = base === 'group'
  await addDocument(db, dataPath(termsProductsCollection), {
    name: name.trim(),
    company: company.trim(),
    category: isGroup ? 'group' : 'life',
    grupowy: isGroup,
    segment,
    status_sprzedazy: 'w_sprzedazy',
    pewnosc: 'reczne',
    createdAt: serverTime(),
  })
  await przebudujKatalogOwu(db)
  log(`DODANO PRODUKT DO BAZY ${isGroup ? 'GRUPOWEJ' : 'INDYWIDUALNEJ'}: ${company} -> ${name}`)
}

export async function usunProduktOwu(db: Database, productId: string): Promise<void> {
  await deleteDocument(db, termsProductPath(productId))
  await przebudujKatalogOwu(db)
}

const pagesPerBatch = 100
const shortestPage = 20

export async function wgrajPdfOwu(
  db: Database,
  { productId, file, label }: { productId: string; file: File; label: string },
  log: Log,
): Promise<void> {
  log(`Analiza techniczna: ${file.name}`)
  const { url } = await uploadFile(storagePath('owu_source', productId, `${Date.now()}_${file.name}`), file)
  const pdf = await openPdf(file)
  try {
    const { pageCount } = pdf
    const record = { label: label.trim() || file.name, url, totalPages: pageCount, addedAt: serverTime() }
    const fileId = await addDocument(db, termsProductPath(productId, 'files'), record)
    for (let start = 1; start <= pageCount; start += pagesPerBatch) {
      const last = Math.min(start + pagesPerBatch - 1, pageCount)
      const pages: StronaPlikuOwu[] = []
      for (let pageNumber = start; pageNumber <= last; pageNumber++) {
        const content = await pdf.textOf(pageNumber)
        if (content.length > shortestPage) pages.push({ pageNumber, content })
      }
      await runBatch(db, (batch) => {
        for (const page of pages) batch.set(termsProductPath(productId, 'files', fileId, 'pages', newId()), page)
        // Only a whole document is indexed.
        if (last === pageCount) batch.update(termsProductPath(productId, 'files', fileId), { wczytany: true })
      })
      log(`Indeksowanie: ${last}/${pageCount} stron...`)
    }
  } finally {
    await pdf.close()
  }
  log('SUKCES: DOKUMENT GOTOWY!')
}

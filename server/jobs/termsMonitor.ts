// Looks whether the insurers still offer the terms that the library knows. What it finds, a person decides.
import { createHash } from 'node:crypto'
import type { Stored } from '@/core/database/documents'
import { httpLink } from '@/core/texts/links'
import { dataPath, termsProductPath, termsProductsCollection } from '@/core/database/paths'
import type { ProduktOwu, WersjaOwu } from '@/core/records/terms'
import { msPerDay } from '@/core/time/days'
import { runApart } from '../apart/runApart'
import type { WebAnswer } from '../providers/contract'
import type { Services } from '../services'
import { enqueue } from './frame/enqueue'
import { job } from './frame/job'
import { forEachMatching } from './frame/forEachMatching'
import { ownFileKey } from './termsIndexer/fetchTerms'
import { type Finding, noteFinding } from './termsMonitor/noteFinding'

const nights = 7
/**
 * Such an answer says nothing about the document, so it leads to no finding, and the product waits
 * for its next night.
 */
const busy = (status: number) => status === 429 || status >= 500

const digest = (data: string | Buffer) => createHash('sha256').update(data).digest('hex')

const pauseMs = 60_000

export default job<{ productId: string }>({
  at: ['02:00'],
  /** Only notes whom to ask, one after another: a server that never answers must hold up no other job. */
  async run({ documents, settings, now }) {
    // Days since 1970, modulo 7. A product's own number comes from the first eight hex digits of
    // its hashed id: 0000000a is 10, and 10 % 7 is 3, so it is due when night is 3.
    const night = Math.floor(now.getTime() / msPerDay) % nights
    let runAt = now.getTime()
    await forEachMatching<ProduktOwu>(documents, dataPath(termsProductsCollection), true, async (product) => {
      const isTonight = Number.parseInt(digest(product.id).slice(0, 8), 16) % nights === night
      const address = httpLink(product.owu_url)
      const isOutside = address && !ownFileKey(settings.PUBLIC_URL, address)
      if (product.id.startsWith('_') || !isTonight || !isOutside) return
      await documents.batch((batch) => enqueue(batch, 'termsMonitor', { productId: product.id }, runAt))
      // Moves on only for a product that was enqueued: the first is due now, the third two minutes
      // later.
      runAt += pauseMs
    })
  },
  isSlow: true,
  async work(services) {
    // Read anew, as the product may have changed or gone since the night run.
    const product = await services.documents.find<ProduktOwu>(termsProductPath(services.payload.productId))
    const finding = product?.owu_url ? await check(services, product) : null
    if (product && finding) await noteFinding(services, product, finding)
  },
})

async function check({ documents, providers }: Services, product: Stored<ProduktOwu>): Promise<Finding | null> {
  const address = product.owu_url!
  // A failed fetch becomes null and counts as a dead link below, without szczegoly.
  const answer = await providers.web.fetch(address).catch(() => null)
  if (answer && busy(answer.status)) return null
  const kandydaci = await editionsBeside(providers.web, address)
  if (answer?.status !== 200)
    return { typ: 'martwy_link', kandydaci, szczegoly: answer ? `Serwer odpowiada kodem ${answer.status}` : undefined }

  const version = product.aktualnaWersjaId
    ? await documents.find<WersjaOwu>(termsProductPath(product.id, 'wersje', product.aktualnaWersjaId))
    : null
  // A web page sent with status 200 would always have another hash, so only a body with the PDF
  // mark near its start is compared.
  const isPdf = answer.body.subarray(0, 1024).includes('%PDF-')
  if (version?.hash && isPdf && version.hash !== digest(answer.body)) return { typ: 'plik_zmieniony', kandydaci }
  return kandydaci.length > 0 ? { typ: 'nowy_pdf', kandydaci } : null
}

/** Insurers mostly list the editions of a document in the folder or on the site that holds it. */
async function editionsBeside(web: { fetch(address: string): Promise<WebAnswer> }, address: string): Promise<string[]> {
  // For /owu/dom.pdf these are /owu/ and /. For a file at the root both are the same address,
  // which the Set leaves once.
  for (const page of new Set(['.', '/'].map((place) => new URL(place, address).href))) {
    const answer = await web.fetch(page).catch(() => null)
    const found =
      answer?.status === 200 ? await runApart('findEditions', answer.body.toString(), answer.url, address) : []
    // The folder comes first; the site is asked only if the folder gave nothing.
    if (found.length > 0) return found
  }
  return []
}

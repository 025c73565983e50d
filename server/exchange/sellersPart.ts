// What stays with the seller when a client is sold: the records of his office under an id of their own, and his files.
import { where } from '@/core/database/documents'
import { exchangeLeadId, marketLeadId } from '@/core/leads/marketLeads'
import { leadPath, leadsCollection, storagePath, userPath } from '@/core/database/paths'
import { isRealOfficeId, officeIdOf } from '@/core/people/roles'
import type { UserProfile } from '@/core/records/user'
import { nowIso } from '@/core/time/today'
import { rulesOf } from '../access/allRules'
import { noteErased } from '../lifecycle/erasedOnRequest'
import { eraseClient } from '../lifecycle/eraseRecords'
import type { Services } from '../services'
import { type MarketPurchase, purchasePath, purchasesCollection } from './marketRecords'

type Sources = Pick<Services, 'documents' | 'files' | 'store'>

export const idWithSeller = (leadId: string, sellerUid: string | undefined) => `${leadId}_${sellerUid}`

/** Where his part lies. Whoever worked alone has taken it along to the office that he has joined. */
export function officeOfSale({ sellerOrgId }: MarketPurchase, seller: UserProfile | null | undefined): string {
  return officeIdOf(isRealOfficeId(sellerOrgId) ? { orgId: sellerOrgId } : seller)
}

/** Purchases, complaint and listing stay: they are the books, and name nobody. */
export async function eraseSellersPart(sources: Sources, { listingId, sellerUid }: MarketPurchase): Promise<void> {
  const { documents } = sources
  const leadId = marketLeadId(listingId)
  const formerId = idWithSeller(leadId, sellerUid)
  await eraseClient(sources, { id: formerId })
  const ofListing = await documents.list<MarketPurchase>([purchasesCollection], [where('listingId', '==', listingId)])
  const sales = ofListing.filter((purchase) => purchase.sellerUid === sellerUid)
  await eraseFiles(sources, leadId, sellerUid, ofListing)
  await documents.batch((batch) => {
    for (const { id } of sales) batch.update(purchasePath(id), { sellerForgotAt: nowIso() })
    noteErased(batch, leadPath(formerId))
  })
}

/** People without an office share a folder, so only what lay there before the sale is his, and nothing that a card names. */
async function eraseFiles(
  { documents, files }: Sources,
  leadId: string,
  sellerUid: string,
  ofListing: readonly MarketPurchase[],
): Promise<void> {
  const card = JSON.stringify(await documents.find(leadPath(leadId)))
  const seller = await documents.find<UserProfile>(userPath(sellerUid))
  const sales = ofListing.filter((sale) => sale.sellerUid === sellerUid)
  const hisTimes = sales.map(({ at }) => {
    const bought = ofListing.filter((one) => one.buyerUid === sellerUid && one.at < at).map((one) => one.at)
    return { from: bought.toSorted().at(-1) ?? '', to: at }
  })
  const offices = [...new Set(sales.map((sale) => officeOfSale(sale, seller)))]
  const folders = rulesOf([leadsCollection])?.lifecycle.officeFolders ?? []
  for (const folder of offices.flatMap((office) => folders.map((one) => storagePath(one, office, leadId))))
    for (const { path, key, storedAt } of await files.list(`${folder}/`)) {
      const time = nowIso(storedAt)
      const isHis = hisTimes.some(({ from, to }) => from <= time && time <= to)
      if (isHis && !card.includes(key)) await files.delete(path)
    }
}

/** The seller learns that his buyer has erased the client. */
export async function noteForgottenByBuyer(
  { documents }: Pick<Sources, 'documents'>,
  leadId: string,
  purchasedAt: string | undefined,
): Promise<void> {
  if (!purchasedAt) return
  const listingId = exchangeLeadId(leadId)
  const ofListing = await documents.list<MarketPurchase>([purchasesCollection], [where('listingId', '==', listingId)])
  for (const { id, at } of ofListing)
    if (at === purchasedAt) await documents.update(purchasePath(id), { buyerForgotAt: nowIso() })
}

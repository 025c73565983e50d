import { type Condition, type Data, documentIdIn, type Path, type Stored, where } from '@/core/database/documents'
import { matches, reviveTimes } from '@/core/database/query'
import { applyWrite, collectWrites } from '@/core/database/writes'
import { leadPath, usersCollection } from '@/core/database/paths'
import { rulesUnder } from '../../../access/allRules'
import type { CollectionRules } from '../../../access/rulesFor'
import { accountStateCollection, type AccountState } from '../../../accounts/session'
import type { Documents } from '../../../database/contract'
import { patternSegments } from '../../../database/matchesPattern'
import { listingsCollection, type MarketListing, purchasesCollection } from '../../../exchange/marketRecords'
import { findErased, noteErased } from '../../../lifecycle/erasedOnRequest'
import type { Client } from '../../../lifecycle/lifecycle'
import { ownAndAsideId } from '../../../lifecycle/moveRecords'
import { pathIn } from './sections'

const profilesPattern = `D/${usersCollection}`

export type Returning = [path: Path, record: Data]

/**
 * A backup's records as they may come back: without those that were erased on request and what hung on them, without
 * what the others say of such clients, and with nothing on offer that has been sold.
 */
export async function returningRecords(
  documents: Documents,
  rules: CollectionRules,
  records: readonly Stored<object>[],
): Promise<Returning[]> {
  const found = records.map(({ id, ...record }): Returning => [pathIn(rules, id), reviveTimes(record) as Data])
  const isErased = await findErased(
    documents,
    found.flatMap(([path, record]) => [...pathsAbove(path), ...clientsIn(record).map(leadPath)]),
  )
  const returning: Returning[] = []
  const gone: Path[] = []
  for (const [path, record] of found) {
    if (pathsAbove(path).some(isErased)) continue
    const clients = clientsIn(record).filter((id) => isErased(leadPath(id)))
    const rest = clients.reduce<Data | null>((left, id) => left && withoutClient(rules, path, left, { id }), record)
    if (rest) returning.push([path, rest])
    else gone.push(path)
  }
  // By this, what lay under them stays away too.
  if (gone.length > 0 && rulesUnder(rules).length > 0)
    await documents.batch((batch) => gone.forEach((path) => noteErased(batch, path)))
  const { move } = rules.lifecycle
  if (typeof move === 'object' && move.isPutAside) return whereStored(documents, rules, returning)
  if (rules.collection === listingsCollection) return withoutSold(documents, returning)
  return rules.collection === profilesPattern ? withoutRights(documents, returning) : returning
}

/** The document's own path, and those of the documents that it lies under. */
function pathsAbove(path: Path): Path[] {
  return path.flatMap((_, n) => (n % 2 === 1 ? [path.slice(0, n + 1)] : []))
}

/** The clients whom it names by their ids, in fields like `leadId` and `leadIds`. */
function clientsIn(record: Data): string[] {
  const named = Object.entries(record).flatMap(([name, value]) => (/leadIds?$/i.test(name) ? value : []))
  return named.filter((id): id is string => typeof id === 'string' && id !== '' && !id.includes('/'))
}

/** As it stands since he was forgotten; null when it went with him. */
function withoutClient({ lifecycle }: CollectionRules, path: Path, record: Data, client: Client): Data | null {
  const isOf = (rows: Condition) => matches(rows, record, path.at(-1)!)
  let left = record
  for (const part of [lifecycle.client].flat()) {
    if (typeof part === 'string' || !isOf(part.rows(client))) continue
    if (!part.changes) return null
    const { writes, update } = collectWrites()
    update(path, part.changes({ ...left, id: path.at(-1)! }, client))
    left = writes.reduce<Data>((data, write) => applyWrite(data, write, null)!, left)
  }
  return left
}

/** What was put aside when its person changed offices, or is back with him, has another id since and is not missing. */
async function whereStored(
  documents: Documents,
  { collection }: CollectionRules,
  returning: Returning[],
): Promise<Returning[]> {
  const idsOf = ([path, { orgId }]: Returning) => ownAndAsideId(path.at(-1)!, String(orgId))
  const isStored = documentIdIn(returning.flatMap(idsOf))
  const stored = await documents.list<{ orgId?: string }>(patternSegments(collection), [isStored])
  return returning.map((one) => {
    const [path, record] = one
    const ids = idsOf(one)
    if (stored.some(({ id }) => id === path.at(-1))) return one
    const found = stored.find(({ id, orgId }) => orgId === record.orgId && ids.includes(id))
    return found ? [[...path.slice(0, -1), found.id], record] : one
  })
}

async function withoutSold(documents: Documents, returning: Returning[]): Promise<Returning[]> {
  const ids = returning.map(([path]) => path.at(-1)!)
  const purchases = await documents.list<{ listingId: string }>([purchasesCollection], [where('listingId', 'in', ids)])
  const sold = new Set(purchases.map(({ listingId }) => listingId))
  return returning.map(([path, listing]) => {
    const { onOffer, purchaseId } = listing as unknown as MarketListing
    const isSold = onOffer && (purchaseId || sold.has(path.at(-1)!))
    return [path, isSold ? { ...listing, onOffer: false, sellerUid: '', contact: null } : listing]
  })
}

/** Whose profile was deleted can't sign in. His profile says so, until somebody lets him in again. */
async function withoutRights(documents: Documents, returning: Returning[]): Promise<Returning[]> {
  const ids = returning.map(([path]) => path.at(-1)!)
  const states = await documents.list<AccountState>([accountStateCollection], [documentIdIn(ids)])
  const shut = new Set(states.filter(({ disabled }) => disabled).map(({ id }) => id))
  return returning.map(([path, profile]) => [
    path,
    shut.has(path.at(-1)!) ? { ...profile, isBlocked: true, status: 'suspended' } : profile,
  ])
}

/** The paths of those that are stored already. */
export async function storedPaths(documents: Documents, records: readonly Returning[]): Promise<Set<string>> {
  const paths = records.map(([path]) => path)
  const above = (path: Path) => path.slice(0, -1).join('/')
  const found = [...new Set(paths.map(above))].map(async (collection) => {
    const ids = paths.filter((path) => above(path) === collection).map((path) => path.at(-1)!)
    const stored = await documents.ids(collection.split('/'), [documentIdIn(ids)])
    return stored.map((id) => `${collection}/${id}`)
  })
  return new Set((await Promise.all(found)).flat())
}

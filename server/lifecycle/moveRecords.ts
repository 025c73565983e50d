// Carries out what each collection's rule says about a person who changes offices. It can be asked for again.
import { allOf, type Condition, not, type Path, type Stored, where } from '@/core/database/documents'
import { countedClients } from '@/core/leads/countedInOffice'
import { leadsCollection } from '@/core/database/paths'
import { allRules, rulesOf } from '../access/allRules'
import { isOfNoOffice } from '../access/conditions'
import { withoutFields } from '../access/fields'
import type { Documents } from '../database/contract'
import { patternSegments } from '../database/matchesPattern'
import { type Move, type Mover, ofSoloOffice } from './lifecycle'

type OfOffice = Stored<{ orgId?: string }>

/** What hangs on a client goes along within his own write. */
const atOnce = 8

export async function moveRecords(documents: Documents, mover: Mover): Promise<void> {
  for (const { collection, lifecycle, keys } of allRules) {
    const { move, office } = lifecycle
    const path = patternSegments(collection)
    if (typeof move === 'object') {
      if (move.isPutAside && !mover.isFounder) await putAllAside(documents, path, move, mover)
      else await moveAll(documents, path, move, mover)
    }
    // All else that a founder has kept alone is his new office's, too: its rules show it to nobody without one.
    if (mover.isFounder && office !== 'stay' && keys?.includes('orgId'))
      await moveAll(documents, path, keptAlone, mover)
  }
}

const keptAlone: Move = { rows: ofSoloOffice }

/** Nothing but his clients from the time when he worked alone, and what hangs on them. */
export function moveClients(documents: Documents, mover: Mover): Promise<void> {
  return moveAll(documents, [leadsCollection], moveOfClients(), mover)
}

/** Those whom he has from the time when he worked alone. */
export function countMovingClients(documents: Documents, mover: Mover): Promise<number> {
  return documents.count([leadsCollection], [whatMoves(moveOfClients(), mover), countedClients])
}

const moveOfClients = () => rulesOf([leadsCollection])!.lifecycle.move as Move

function whatMoves(move: Move, mover: Mover): Condition {
  return allOf(move.rows(mover), mover.isFounder ? isOfNoOffice : not(where('orgId', '==', mover.to)))
}

async function moveAll(documents: Documents, collection: Path, move: Move, mover: Mover): Promise<void> {
  const ids = await documents.ids(collection, [whatMoves(move, mover)])
  for (let start = 0; start < ids.length; start += atOnce) {
    await Promise.all(
      ids.slice(start, start + atOnce).map((id) => moveOne(documents, [...collection, id], move, mover)),
    )
  }
}

function moveOne(documents: Documents, path: Path, { changes }: Move, mover: Mover): Promise<void> {
  return documents.transaction(async (tx) => {
    const record = await tx.find<object>(path)
    const own = record && (changes ? changes(record as OfOffice, mover) : {})
    if (own) tx.update(path, { ...own, orgId: mover.to })
  })
}

async function putAllAside(documents: Documents, collection: Path, { rows }: Move, mover: Mover): Promise<void> {
  const records = await documents.list<OfOffice>(collection, [rows(mover)])
  const ownIds = new Set(records.map(({ id, orgId }) => ownAndAsideId(id, orgId)[0]))
  for (const id of ownIds) await putAside(documents, collection, id, mover)
}

/** The ids that a record has while its person is in its office, and while he is elsewhere. */
export function ownAndAsideId(id: string, orgId = ''): [own: string, aside: string] {
  const end = `_${orgId}`
  return id.endsWith(end) ? [id.slice(0, -end.length), id] : [id, id + end]
}

function putAside(documents: Documents, collection: Path, id: string, { to }: Mover): Promise<void> {
  const [place, asideFor] = [[...collection, id], (orgId?: string) => [...collection, ownAndAsideId(id, orgId)[1]]]
  return documents.transaction(async (tx) => {
    const [current, earlier] = await Promise.all([tx.find<OfOffice>(place), tx.find<OfOffice>(asideFor(to))])
    if (current?.orgId === to) return
    if (current) tx.set(asideFor(current.orgId), withoutFields(current, ['id']))
    if (earlier) {
      tx.set(place, withoutFields(earlier, ['id']))
      tx.delete(asideFor(to))
    } else if (current) tx.delete(place)
  })
}

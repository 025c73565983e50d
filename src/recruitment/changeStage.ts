import { candidatesCollection } from '@/core/database/paths'
import type { Kandydat } from '@/core/records/recruitment'
import { findStage, stageChange } from '@/core/recruitment/stages'
import type { Stored } from '@/core/database/documents'
import { nowIso } from '@/core/time/today'
import { arrayUnion, type Database, updateDocument } from '@/platform/database'

/** Nothing happens for a stage that he has or that there is not. */
export async function zmienEtapKandydata(
  db: Database,
  user: { email?: string },
  candidate: Stored<Kandydat>,
  stageId: string,
  powod = '',
): Promise<void> {
  const stage = findStage(stageId)
  if (!stage || stage.id === candidate.etap) return
  const { fields, entry } = stageChange(candidate, stage, { kto: user.email ?? '', kiedy: nowIso(), powod })
  await updateDocument(db, [candidatesCollection, candidate.id], { ...fields, historia: arrayUnion(entry) })
}

/** Signed by the person, and now. */
export async function dopiszDoHistorii(
  db: Database,
  user: { email?: string },
  candidateId: string,
  co: string,
): Promise<void> {
  const kiedy = nowIso()
  const entry = { kiedy, kto: user.email ?? '', co }
  await updateDocument(db, [candidatesCollection, candidateId], { historia: arrayUnion(entry), zaktualizowano: kiedy })
}

/*
 * Writes a finding down as a new change under an id made from the finding itself. As create
 * refuses an id that is taken, a repetition shows without a read beforehand.
 */
import { createHash } from 'node:crypto'
import { DatabaseError, serverTime, type Stored } from '@/core/database/documents'
import { termsChangesPath } from '@/core/database/paths'
import type { ProduktOwu, ZmianaOwu } from '@/core/records/terms'
import type { Services } from '../../services'

export type Finding = Pick<ZmianaOwu, 'typ' | 'kandydaci' | 'szczegoly'>

/** The same finding is told once, whatever was decided about it. */
export async function noteFinding(
  { documents }: Services,
  product: Stored<ProduktOwu>,
  finding: Finding,
): Promise<void> {
  const { id, company, name, owu_url, aktualnaWersjaId = '' } = product
  // Another address, version or candidate makes another finding. Without szczegoly in it, a dead
  // link whose status turns from 404 to 410 stays the same one.
  const seen = [id, finding.typ, owu_url, aktualnaWersjaId, ...(finding.kandydaci ?? [])].join('\n')
  const change = { ...finding, prodId: id, company, name, url_stary: owu_url, status: 'nowa', wykryto: serverTime() }
  try {
    await documents.batch((batch) =>
      batch.create(termsChangesPath(createHash('sha256').update(seen).digest('hex').slice(0, 20)), change),
    )
  } catch (error) {
    if (!(error instanceof DatabaseError) || error.code !== 'already-exists') throw error
  }
}

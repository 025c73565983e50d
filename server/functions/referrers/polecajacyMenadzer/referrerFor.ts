import { z } from 'zod'
import type { Stored, Transaction } from '@/core/database/documents'
import { referrersCollection } from '@/core/paths'
import type { ProfilPolecajacego } from '@/core/records/referrer'
import type { Caller } from '../../../access/caller'
import { say } from '../../../say'
import { Refusal } from '../../frame/Refusal'

export const id = z.string().min(1).max(200)
export const typed = z.string().max(2000).catch('')

/** The referrer's or the referral's agent, and the managers of their office. */
export function isInChargeOfReferrer(
  { actors }: Pick<Caller, 'actors'>,
  { agentUid, orgId }: Pick<ProfilPolecajacego, 'agentUid' | 'orgId'>,
): boolean {
  return actors.some((actor) => (agentUid !== '' && actor.uid === agentUid) || actor.manages(orgId))
}

export async function referrerFor(
  reader: Pick<Transaction, 'find'>,
  caller: Caller,
  polecajacyId: string,
): Promise<Stored<ProfilPolecajacego>> {
  const referrer = await reader.find<ProfilPolecajacego>([referrersCollection, polecajacyId])
  if (!referrer) throw new Refusal(400, say('server.unknownRecord'))
  if (!isInChargeOfReferrer(caller, referrer)) throw new Refusal(403, say('server.noRight'))
  return referrer
}

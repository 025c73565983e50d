import { z } from 'zod'
import type { Stored, Transaction } from '@/core/database/documents'
import { referrersCollection } from '@/core/database/paths'
import type { ProfilPolecajacego } from '@/core/records/referrer'
import { isOfFormerOffice } from '@/core/referrers/referrers'
import type { Caller } from '../../../access/caller'
import { say } from '../../../say'
import { Refusal } from '../../frame/Refusal'

export const id = z.string().min(1).max(200)
export const typed = z.string().max(2000).catch('')

type Acting = Pick<Caller, 'actors'>
type Owned = Pick<ProfilPolecajacego, 'agentUid' | 'orgId'>

/** The referrer's or the referral's agent, as long as he is in their office, and its managers. */
export function isInChargeOfReferrer({ actors }: Acting, record: Owned): boolean {
  return actors.some(
    (actor) => (isAgentOf(actor.uid, record) && !isOfFormerOffice(record, actor.office)) || actor.manages(record.orgId),
  )
}

/** An agent who has left the office goes on reading what he agreed with them. */
export function mayReadReferrer({ actors }: Acting, record: Owned): boolean {
  return actors.some((actor) => isAgentOf(actor.uid, record) || actor.manages(record.orgId))
}

const isAgentOf = (uid: string, { agentUid }: Owned) => agentUid !== '' && agentUid === uid

export async function referrerFor(
  reader: Pick<Transaction, 'find'>,
  caller: Caller,
  polecajacyId: string,
  right = isInChargeOfReferrer,
): Promise<Stored<ProfilPolecajacego>> {
  const referrer = await reader.find<ProfilPolecajacego>([referrersCollection, polecajacyId])
  if (!referrer) throw new Refusal(400, say('server.unknownRecord'))
  if (!right(caller, referrer)) throw new Refusal(403, say('server.noRight'))
  return referrer
}

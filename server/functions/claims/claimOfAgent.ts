import type { Stored } from '@/core/database/documents'
import { claimPath } from '@/core/database/paths'
import type { SprawaSzkody } from '@/core/records/claim'
import type { Caller } from '../../access/caller'
import type { Reader } from '../../database/contract'
import { say } from '../../say'
import { Refusal } from '../frame/Refusal'

/** Nobody else may learn anything of a claim's medical part, not even that there is one. */
export async function claimOfAgent(
  caller: Caller,
  documents: Pick<Reader, 'find'>,
  caseId: string,
): Promise<Stored<SprawaSzkody>> {
  const claim = await documents.find<SprawaSzkody>(claimPath(caseId))
  if (claim?.agentUid !== caller.uid) throw new Refusal(403, say('server.noRight'), { blad: 'brak_uprawnien' })
  return claim
}

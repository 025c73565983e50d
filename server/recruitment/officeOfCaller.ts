/*
 * Ties candidates and job offers to one office and refuses those of another. `candidateOf` works
 * the office out from the caller, while `offerOfOffice` relies on being given an office that was
 * settled before.
 */
import type { Stored } from '@/core/database/documents'
import { candidatesCollection, jobOffersCollection } from '@/core/database/paths'
import type { Kandydat, OfertaPracy } from '@/core/records/recruitment'
import type { Caller } from '../access/caller'
import type { Reader } from '../database/contract'
import { recruitmentRefusal } from './refusal'

/** The office that he manages; in a support session, the visited manager's. */
export function officeOfCaller(caller: Caller): string {
  // A visited person without an office is refused; the caller's own office does not step in.
  const orgId = (caller.visits ?? caller).managedOffice
  if (!orgId) throw recruitmentRefusal('brak_uprawnien')
  return orgId
}

/** An unknown candidate and another office's are refused alike. */
export async function candidateOf(
  documents: Pick<Reader, 'find'>,
  caller: Caller,
  id: string,
): Promise<Stored<Kandydat>> {
  const orgId = officeOfCaller(caller)
  const candidate = await documents.find<Kandydat>([candidatesCollection, id])
  // A missing candidate gives undefined here, which never equals the office, so one test covers
  // both cases.
  if (candidate?.orgId !== orgId) throw recruitmentRefusal('brak_uprawnien')
  return candidate
}

export async function offerOfOffice(
  documents: Pick<Reader, 'find'>,
  orgId: string,
  id: string,
): Promise<Stored<OfertaPracy>> {
  // An empty id skips the lookup and ends as not found.
  const offer = id ? await documents.find<OfertaPracy>([jobOffersCollection, id]) : null
  if (offer?.orgId !== orgId) throw recruitmentRefusal('nie_znaleziono')
  return offer
}

import { leadDisplayName } from '@/core/leads/leadNames'
import { callEventsCollection, leadPath } from '@/core/database/paths'
import type { Lead, LeadFields } from '@/core/records/lead'
import { type Database, deleteDocument, readDocument } from '@/platform/database'
import { timedCalls } from '../centre/callStats'
import { loadCalls } from '../loadCalls'
import type { TrackedCall } from './callFigures'

interface Request {
  orgId: string
  emails: readonly string[]
  since: number
  /** Whose calls he may clear away. */
  ownEmail: string
  isKnown: (leadId: string) => boolean
}

export interface TrackedCalls {
  calls: TrackedCall[]
  /** Clients who are not among the loaded ones. */
  others: ReadonlyMap<string, Lead>
}

/** The calls, without those of clients who no longer exist. */
export async function readTrackedCalls(
  db: Database,
  { orgId, emails, since, ownEmail, isKnown }: Request,
): Promise<TrackedCalls> {
  const calls = timedCalls(await loadCalls(db, { orgId, emails, since })) as TrackedCall[]
  const unknown = new Set(calls.filter((call) => !call.leadName && !isKnown(call.leadId)).map(({ leadId }) => leadId))
  const others = new Map<string, Lead>()
  const gone = new Set<string>()
  await Promise.all(
    [...unknown].map(async (leadId) => {
      try {
        const lead = await readDocument<LeadFields>(db, leadPath(leadId))
        if (lead) others.set(leadId, lead)
        else gone.add(leadId)
      } catch {
        // He may exist all the same: only the server's word that he doesn't makes a call an orphan.
      }
    }),
  )
  const orphans = calls.filter(({ leadId }) => gone.has(leadId))
  const own = orphans.filter((call) => [call.agentEmail, call.performedBy].includes(ownEmail))
  await Promise.allSettled(own.map(({ id }) => deleteDocument(db, [callEventsCollection, id])))
  return { calls: calls.filter(({ leadId }) => !gone.has(leadId)), others }
}

export function nameOf(lead: Lead | undefined): string {
  return lead ? leadDisplayName(lead) : ''
}

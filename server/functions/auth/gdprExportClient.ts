/*
 * Gathers what is stored about one client into a single object, for a caller who owns or manages
 * the lead. The lead is fetched under that check first, its related records are read by its id,
 * and both are merged. The export is entered in the audit log before anything is returned. A
 * caller who does not own the lead also leaves an entry in its history.
 */
import { z } from 'zod'
import { parseAiJson } from '@/core/ai/aiText'
import { arrayUnion, where } from '@/core/database/documents'
import { leadPath, userPath } from '@/core/database/paths'
import { isOwnConsent } from '@/core/leads/consents'
import { makeHistoryEntry, toHistoryArray } from '@/core/leads/leadHistory'
import { odczytajCzasMs } from '@/core/time/readTimes'
import type { SprawaSzkody } from '@/core/records/claim'
import type { ConsentRecord, Lead } from '@/core/records/lead'
import type { UserProfile } from '@/core/records/user'
import { officeIdOf } from '@/core/people/roles'
import { nowIso } from '@/core/time/today'
import { ownsLead, ownsOrManagesLead } from '../../access/leadRights'
import { addAuditEntry } from '../../addAuditEntry'
import type { Documents } from '../../database/contract'
import { exportedLists, gathered } from '../../lifecycle/exportRecords'
import { leadFor } from '../frame/leadFor'
import { serverFunction } from '../frame/serverFunction'

export default serverFunction({
  caller: 'signed-in',
  refusesVisits: true,
  body: z.object({ leadId: z.string().min(1) }),
  async handle(call): Promise<{ data: object; healthDataWith?: string }> {
    const { caller, documents } = call
    const lead = await leadFor(call, ownsOrManagesLead)
    const created = odczytajCzasMs(lead.createdAt)
    // Consents are taken out of the other lists because they alone are filtered below. Without
    // such a list the export gets an empty one.
    const { consents = [], ...records } = await recordsAbout(documents, lead.id, caller.uid)
    // Later keys win, so the rebuilt fields and the gathered lists replace the lead's own fields
    // of the same name.
    const data = {
      ...lead,
      createdAt: created === null ? '' : nowIso(created),
      history: toHistoryArray(lead.history),
      aiSummary: analysisOf(lead),
      ...records,
      consents: consents.filter((consent) => isOwnConsent(lead, consent as ConsentRecord)),
    }
    const details = `Wyeksportowano dane klienta (ID: ${lead.id}).`
    await addAuditEntry(documents, caller, { type: 'info', action: 'RODO_EKSPORT', details, orgId: officeIdOf(lead) })
    if (ownsLead(caller, lead)) return { data }

    // It holds what the office may hide from its manager, so the client's agent reads who has it.
    const entry = makeHistoryEntry('system', 'Pobrano kopię danych klienta (RODO).', caller.email)
    // The copy was put together before this, so it does not contain this entry.
    await documents.update(leadPath(lead.id), { history: arrayUnion(entry) })
    const hasHealthData = (records.claims as SprawaSzkody[] | undefined)?.some(({ osobowa }) => osobowa)
    if (!hasHealthData) return { data }
    const agent = lead.agentUid ? await documents.find<UserProfile>(userPath(lead.agentUid)) : null
    // An empty string means there is health data but no active agent to name. When there is none,
    // the field is absent.
    return { data, healthDataWith: (agent && !agent.isBlocked && lead.agentEmail) || '' }
  },
})

/** It is stored as JSON text, or as prose. */
function analysisOf({ aiSummary, isAiJSON }: Lead): unknown {
  if (!aiSummary || typeof aiSummary !== 'string') return aiSummary
  // Text marked as JSON that cannot be parsed is still exported, as it stands, under `summary`.
  try {
    return isAiJSON ? parseAiJson(aiSummary) : { summary: aiSummary }
  } catch {
    return { summary: aiSummary }
  }
}

/**
 * Keyed by the name of each list, which is how the handler finds `consents` and `claims`.
 */
async function recordsAbout(documents: Documents, leadId: string, readerUid: string) {
  const records: Record<string, object[]> = {}
  const ofClient = where('leadId', '==', leadId)
  for await (const list of exportedLists({ documents, export: 'inClientExport', rows: ofClient, readerUid }))
    records[list.name] = await gathered(list.records)
  return records
}

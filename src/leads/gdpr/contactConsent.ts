import {
  contactAnswer,
  contactAnswerEntry,
  contactConsentQuestion,
  newConsentRecord,
  oralChannel,
} from '@/core/leads/consents'
import { consentsCollection, leadPath } from '@/core/database/paths'
import type { Lead, LeadFields } from '@/core/records/lead'
import { addDocument, arrayUnion, type Database, readDocument, updateDocument } from '@/platform/database'

interface Answer {
  db: Database
  lead: Lead
  zgoda: boolean
  user: { email?: string | null }
  userOrgId?: string | null
}

/** Records whether the client may get SMS and mail. The answer on the lead stands even if the register fails. */
export async function saveContactConsent(answer: Answer, now = new Date()): Promise<void> {
  const { db, lead, zgoda, user } = answer
  await updateDocument(db, leadPath(lead.id), {
    zgodaKontakt: contactAnswer(zgoda, contactConsentQuestion, user, now),
    history: arrayUnion(contactAnswerEntry(zgoda, user, now)),
  })
  if (zgoda) await register(answer, now).catch((error: unknown) => console.warn('[zgoda] rejestr zgód:', error))
}

async function register({ db, lead, user, userOrgId }: Answer, now: Date): Promise<void> {
  const client = lead.isMaskedByRodo ? await readDocument<LeadFields>(db, leadPath(lead.id)) : lead
  if (!client) return
  const given = { content: contactConsentQuestion, channel: oralChannel } as const
  await addDocument(
    db,
    [consentsCollection],
    newConsentRecord(client, given, { email: user.email, orgId: userOrgId }, now),
  )
}

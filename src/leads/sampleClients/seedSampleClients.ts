import { sampleClientsForLanguage } from '@/core/leads/sampleClients/sampleClientsForLanguage'
import { leadsCollection } from '@/core/database/paths'
import { isSuperAdminEmail } from '@/core/people/roles'
import { appId, headOfficeId } from '@/core/settings'
import { errorMessage } from '@/core/texts/userError'
import { addDocument, db } from '@/platform/database'
import { sampleLead } from './sampleLead'

/** Gives a new account clients to practise on. Never fails; true when all of them were written. */
export async function seedSampleClients(
  uid: string,
  email: string,
  orgId: string,
  language?: string,
  now = new Date(),
): Promise<boolean> {
  if (!email || !orgId || isSuperAdminEmail(email) || orgId === headOfficeId || orgId === appId) return false
  try {
    for (const [place, client] of sampleClientsForLanguage(language).entries()) {
      await addDocument(db, [leadsCollection], sampleLead(client, place, { uid, email, orgId }, now))
    }
    return true
  } catch (error) {
    console.warn('Demo seed error:', errorMessage(error))
    return false
  }
}

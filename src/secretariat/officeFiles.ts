import type { LeadDocument } from '@/core/records/lead'
import { newId } from '@/core/database/ids'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { isRealOfficeId } from '@/core/people/roles'
import { leadPath, storagePath } from '@/core/database/paths'
import type { OfficeAttachment } from '@/core/records/secretariat'
import { translate } from '@/core/texts/text'
import { nowIso } from '@/core/time/today'
import { errorCode, UserError } from '@/core/texts/userError'
import { arrayUnion, type Database, updateDocument } from '@/platform/database'
import { uploadFile } from '@/platform/files'

const largestFile = 20 * 1024 * 1024

interface OfficeFile {
  file: File | null | undefined
  leadId?: string | null
  actorEmail: string
  orgId: string | null | undefined
}

/** With a client, the file lies with his, and joins the documents on his card where it is open to whoever adds it. */
export async function uploadOfficeDocumentFile(
  db: Database,
  { file, leadId, actorEmail, orgId }: OfficeFile,
): Promise<OfficeAttachment> {
  if (!file) throw new UserError(translate('sek.secretariatService.nieWybranoPliku'))
  if (file.size > largestFile) throw new UserError(translate('sek.secretariatService.plikJestZaDuzyMax20'))
  if (!orgId || !isRealOfficeId(orgId)) {
    throw new UserError(translate('sek.secretariatService.kontoNieMaNumeruBiuraPlik'))
  }
  const path = storagePath('documents', orgId, leadId || 'sekretariat', `${Date.now()}_${file.name}`)
  const { url, type, size } = await uploadFile(path, file)
  const { name } = file
  if (leadId) {
    const document: LeadDocument = { id: newId(), name, url, type, uploadedAt: nowIso(), user: actorEmail }
    await updateDocument(db, leadPath(leadId), {
      documents: arrayUnion(document),
      history: arrayUnion(makeHistoryEntry('system', `📎 Dodano dokument (Sekretariat): ${name}`, actorEmail)),
    }).catch((error: unknown) => {
      if (errorCode(error) !== 'permission-denied') throw error
    })
  }
  return { name, url, type, size }
}

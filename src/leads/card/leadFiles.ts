// The files of a client.
import type { RequestConfirm } from '@/ui/confirmRequest'
import { fileLimits } from '@/core/limits/fileRules'
import { newId } from '@/core/database/ids'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { leadPath, storagePath } from '@/core/database/paths'
import type { Lead, LeadDocument } from '@/core/records/lead'
import type { OfficeAuthor } from '@/core/records/user'
import { noOfficeId, officeIdOf } from '@/core/people/roles'
import { translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import { nowIso } from '@/core/time/today'
import { failureText } from '@/core/texts/userError'
import { addAuditEntry } from '@/platform/addAuditEntry'
import { arrayUnion, db, runTransaction, updateDocument } from '@/platform/database'
import { deleteStoredFile, uploadFile } from '@/platform/files'
import { shrunkPhoto } from '@/platform/images'
import { keepFile, type KeptFile, sendKept } from '@/platform/keptFiles'
import { noteSubject } from '../keptNotes'

interface Deps {
  user: OfficeAuthor
  setAiToast: SetToast
}

/** Gives null when nothing was stored. */
export async function handleFileUpload(deps: Deps, leadId: string, chosen: File): Promise<LeadDocument | null> {
  const { user, setAiToast } = deps
  const file = await shrunkPhoto(chosen)
  function fail(message: string) {
    setAiToast({ type: 'error', message })
    return null
  }

  if (file.size > fileLimits.leadDocument.maxBytes) return fail(translate('app.alertFileTooBig'))
  if (officeIdOf(user) === noOfficeId) {
    console.error('Wysyłka pliku przerwana: konto nie ma numeru organizacji.')
    return fail(translate('app.alertFileSaveError'))
  }

  return sendKeptFile(deps, leadId, await keepFile(noteSubject(user.uid, leadId), file))
}

/** The card keeps one whose sending breaks off, until it is sent again or dropped. */
export async function sendKeptFile(
  { user, setAiToast }: Deps,
  leadId: string,
  kept: KeptFile,
): Promise<LeadDocument | null> {
  setAiToast({ type: 'info', message: translate('app.toastFileUploading') })
  try {
    const document = await sendKept(kept, () => attach(user, leadId, kept.file))
    setAiToast({ type: 'success', message: translate('app.toastFileAdded') })
    return document
  } catch (error) {
    console.error('Błąd wysyłania pliku:', error)
    setAiToast({ type: 'error', message: failureText(error, translate('app.alertFileSaveError')) })
    return null
  }
}

let lastStamp = 0

/** Files that are dropped together can share both a name and a millisecond, but must not share a path. */
function nextStamp(): number {
  lastStamp = Math.max(Date.now(), lastStamp + 1)
  return lastStamp
}

async function attach(user: OfficeAuthor, leadId: string, file: File): Promise<LeadDocument> {
  const { name, type } = file
  const orgId = officeIdOf(user)
  const { url } = await uploadFile(storagePath('documents', orgId, leadId, `${nextStamp()}_${name}`), file)
  const document = { id: newId(), name, url, type, uploadedAt: nowIso(), user: user.email }
  await updateDocument(db, leadPath(leadId), {
    documents: arrayUnion(document),
    history: arrayUnion(makeHistoryEntry('system', `Dodano dokument: ${name}`, user.email)),
  })
  const details = `Dodano dokument "${name}" do klienta ${leadId}.`
  void addAuditEntry(db, { type: 'info', action: 'DOKUMENT_DODANY', details, leadId, orgId })
  return document
}

export function handleDeleteFile(
  { user, setAiToast, requestConfirm }: Deps & { requestConfirm: RequestConfirm },
  leadId: string,
  document: LeadDocument,
): void {
  async function remove() {
    try {
      await detach(user, leadId, document)
      setAiToast({ type: 'success', message: translate('app.toastFileDeleted') })
    } catch (error) {
      console.error('Błąd podczas usuwania pliku:', error)
      setAiToast({ type: 'error', message: failureText(error, translate('app.toastFileError')) })
    }
  }

  requestConfirm(translate('sek.plikiKlienta.usunPlik', { nazwa: document.name }), remove, 'danger')
}

/** Finds the entry in the stored list: it may have been shared with the client since the card was drawn. */
async function detach(user: OfficeAuthor, leadId: string, { name, url }: LeadDocument): Promise<void> {
  await deleteStoredFile(url)
  await runTransaction(db, async (tx) => {
    const { documents = [] } = await tx.read<Lead>(leadPath(leadId))
    const kept = documents.filter((document) => document.url !== url)
    if (kept.length === documents.length) return
    const entry = makeHistoryEntry('system', `USUNIĘTO DOKUMENT: ${name}`, user.email)
    tx.update(leadPath(leadId), { documents: kept, history: arrayUnion(entry) })
  })
  const details = `Usunięto dokument "${name}" klienta ${leadId}.`
  void addAuditEntry(db, { type: 'warning', action: 'DOKUMENT_USUNIETY', details, leadId, orgId: officeIdOf(user) })
}

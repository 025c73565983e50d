/*
 * Puts a button on a client's file that shows whether he sees it in his portal and switches that.
 * Sharing asks for confirmation first and then marks the file in the stored lead; taking it back
 * goes to the server at once, without a question. Both ways end in the same toggle, which reports
 * success or failure in a toast. The flag on the document passed in decides the direction, so the
 * button changes when its parent hands down the updated document.
 */
import { Eye, EyeOff } from 'lucide-react'
import { useState } from 'react'
import { arrayUnion } from '@/core/database/documents'
import { leadPath } from '@/core/database/paths'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { isSuperAdminEmail } from '@/core/people/roles'
import type { Lead, LeadDocument } from '@/core/records/lead'
import type { Author, OfficeAuthor } from '@/core/records/user'
import { translate } from '@/core/texts/text'
import { failureText } from '@/core/texts/userError'
import { shownOnHover } from '@/leads/card/shownOnHover'
import { db, runTransaction } from '@/platform/database'
import { useClientPanelAccess } from '@/platform/rolloutSwitches'
import { setAiToast } from '@/ui/aiToast'
import { classes } from '@/ui/classes'
import { ConfirmModal } from '@/ui/ConfirmModal'
import { IconButton } from '@/ui/IconButton'
import { useText } from '@/ui/useText'
import { callPanelKlientaAgent } from '../callServer'

interface Props {
  author: OfficeAuthor
  leadId: string
  /**
   * Within the component this name hides the browser's own document.
   */
  document: LeadDocument
}

/** In the stored list, so that a file added meanwhile stays. Taking it back is the server's: the file's address changes. */
async function shareDocument(author: Author, leadId: string, { id, url, name }: LeadDocument): Promise<void> {
  await runTransaction(db, async (tx) => {
    // Read inside the transaction, because the whole list is written back; a list taken from the
    // screen could drop a newer file.
    const { documents = [] } = await tx.read<Lead>(leadPath(leadId))
    // Matches by address or by id. The check for an id is needed: without it two files that both
    // lack one would match as undefined === undefined, and a wrong file would be shown to the
    // client.
    const isMeant = (one: LeadDocument) => one.url === url || (id && one.id === id)
    // The mark and the history entry go in one update, so neither is stored without the other.
    tx.update(leadPath(leadId), {
      documents: documents.map((one) => (isMeant(one) ? { ...one, udostepnione: true } : one)),
      history: arrayUnion(makeHistoryEntry('system', `W panelu klienta pokazano: ${name}`, author.email)),
    })
  })
}

/** On a file of the client's card: whether he sees it in his portal. */
export function ClientPortalDocumentToggle({ author, leadId, document }: Props) {
  const { t } = useText('panelKlienta')
  const access = useClientPanelAccess({
    db,
    user: author,
    orgId: author.orgId,
    superAdmin: isSuperAdminEmail(author.email),
  })
  // A missing flag counts as not shared.
  const isShared = document.udostepnione === true
  const [isAsking, setIsAsking] = useState(false)
  // Comes after the hooks, which must run in the same order on each render. A file without an
  // address gets no button.
  if (!access || !document.url) return null

  async function toggle() {
    // Closes the question before the work starts; when taking back, it is closed already.
    setIsAsking(false)
    try {
      await (isShared
        ? callPanelKlientaAgent({ akcja: 'dokumentCofnij', leadId, url: document.url })
        : shareDocument(author, leadId, document))
      // isShared is still the value from the render in which the click was made, so the message
      // names the step just done even if the document has changed since.
      setAiToast({ type: 'success', message: t(isShared ? 'dok.cofnieto' : 'dok.udostepniono') })
    } catch (error) {
      console.error('[UdostepnijDokument]', error)
      setAiToast({ type: 'error', message: failureText(error, translate('szkody.sprawa.bladZapisu')) })
    }
  }

  return (
    <>
      <IconButton
        size="sm"
        label={t(isShared ? 'dok.widoczny' : 'dok.udostepnij')}
        icon={isShared ? Eye : EyeOff}
        pressed={isShared}
        className={classes('absolute top-0.5 left-0.5 touch:size-9', !isShared && shownOnHover)}
        onClick={() => (isShared ? toggle() : setIsAsking(true))}
      />
      <ConfirmModal
        isOpen={isAsking}
        message={t('dok.pytanie', { nazwa: document.name })}
        onConfirm={toggle}
        onCancel={() => setIsAsking(false)}
      />
    </>
  )
}

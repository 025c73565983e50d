// The contact network: people of other offices.
import { toLowerTrimmed } from '@/core/contact/emails'
import { newId } from '@/core/database/ids'
import { dataPath, invitationsCollection, messagesCollection } from '@/core/database/paths'
import { nazwaLubEmail } from '@/core/people/people'
import type { ContactAccessLevel, Invitation } from '@/core/records/user'
import { officeIdOf } from '@/core/people/roles'
import { translate } from '@/core/texts/text'
import { nowIso } from '@/core/time/today'
import { errorMessage } from '@/core/texts/userError'
import type { FoundContact } from '@/messaging/contactNetwork'
import { callFunction } from '@/platform/callFunction'
import { db, runBatch, serverTime, updateDocument } from '@/platform/database'
import type { Root } from '../root'

type Deps = Pick<Root, 'user' | 'requestConfirm' | 'setAiToast'>

const levelKeys = { chat: 'app.contactLevelChat', support: 'app.contactLevelSupport', full: 'app.contactLevelFull' }

/** Says why when it gives nobody. */
export async function handleSearchContact({ user, setAiToast }: Deps, typed: string): Promise<FoundContact | null> {
  const email = toLowerTrimmed(typed)
  const nobody = (message: string) => {
    setAiToast({ type: 'warning', message })
    return null
  }
  if (!email) return null
  if (email === user.email) return nobody(translate('app.alertOwnAddress'))
  if (user.externalContacts?.some((contact) => toLowerTrimmed(contact.email) === email)) {
    return nobody(translate('app.alertAlreadyContact'))
  }

  const reply = await callFunction<FoundContact & { found: boolean }>('findUserByEmail', { email }).catch(console.error)
  if (!reply?.ok) return nobody(reply?.answer.error ?? translate('sek.App.bladWyszukiwania'))
  const { found, uid, name, role = '', orgId = '' } = reply.answer
  if (!found || !uid) return nobody(translate('app.alertUserNotFound'))
  return { uid, email, name: name || translate('sek.App.nieznany'), role, orgId }
}

export function onRequestLevelChange(deps: Deps, email: string, uid: string, level: ContactAccessLevel): void {
  const { user, setAiToast } = deps
  const levelName = translate(levelKeys[level])

  deps.requestConfirm(translate('sek.App.czyWyslacProsbeOZmianeRelacji', { levelName }), async () => {
    const invitation: Invitation = {
      type: 'level_change_request',
      senderUid: user.uid,
      senderEmail: user.email,
      senderName: nazwaLubEmail(user),
      recipientEmail: toLowerTrimmed(email),
      recipientUid: uid,
      requestedLevel: level,
      status: 'pending',
      createdAt: nowIso(),
    }
    try {
      await sendLevelRequest(invitation, levelName, officeIdOf(user))
      setAiToast({ type: 'success', message: translate('sek.App.prosbaOPoziomZostalaWyslana', { levelName }) })
    } catch (error) {
      console.error('Błąd wysyłania:', error)
      setAiToast({ type: 'error', message: translate('app.toastErrorWithMsg', { msg: errorMessage(error) }) })
    }
  })
}

function sendLevelRequest(invitation: Invitation, levelName: string, orgId: string): Promise<void> {
  const { senderName, senderEmail, recipientEmail } = invitation
  return runBatch(db, (batch) => {
    batch.set(dataPath(invitationsCollection, newId()), invitation)
    batch.set(dataPath(messagesCollection, newId()), {
      text: `SYSTEM: 🔄 Użytkownik ${senderName} proponuje zmianę poziomu relacji na: ${levelName}. Wejdź w KONTAKTY, aby zatwierdzić.`,
      senderEmail,
      senderName: 'System KELVO',
      recipientEmail,
      orgId,
      timestamp: serverTime(),
      read: false,
    })
  })
}

export async function onRejectInvitation({ setAiToast }: Deps, invitationId: string): Promise<void> {
  try {
    await updateDocument(db, dataPath(invitationsCollection, invitationId), { status: 'rejected' })
    setAiToast({ type: 'info', message: translate('app.alertInviteRejected') })
  } catch (error) {
    console.error('Błąd odrzucania:', error)
    setAiToast({ type: 'error', message: translate('app.toastErrorWithMsg', { msg: errorMessage(error) }) })
  }
}

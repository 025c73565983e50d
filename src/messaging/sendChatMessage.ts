// Sends what somebody wrote in the messenger. The help desk answers at once.
import { toLowerTrimmed } from '@/core/contact/emails'
import { nazwaLubEmail } from '@/core/people/people'
import { officeIdOf } from '@/core/people/roles'
import type { ChatAttachment, ReplyReference } from '@/core/records/messages'
import type { SessionUser } from '@/core/records/user'
import { supportAddress } from '@/core/settings'
import { translate } from '@/core/texts/text'
import { errorCode } from '@/core/texts/userError'
import { setAiToast } from '@/ui/aiToast'
import { messageFault } from './messageFault'
import { storeChatMessage } from './storeChatMessage'

export interface OutgoingMessage {
  conversation: string
  text: string
  attachment?: ChatAttachment
  /** Of a reply without a file; one with a file keeps it in the attachment. */
  replyTo?: ReplyReference
}

/** False when it could not be stored: whoever wrote it must not lose it then. */
export async function sendChatMessage(user: SessionUser, outgoing: OutgoingMessage): Promise<boolean> {
  const { text, attachment, replyTo } = outgoing
  const recipientEmail = toLowerTrimmed(outgoing.conversation)
  if (!recipientEmail) return false
  if (user.isGhost) {
    setAiToast({ type: 'warning', message: translate('server.notInSupportSession') })
    return false
  }
  const orgId = officeIdOf(user)
  try {
    await storeChatMessage({
      text,
      senderEmail: user.email,
      senderName: nazwaLubEmail(user),
      recipientEmail,
      read: false,
      orgId,
      ...(recipientEmail.startsWith('guest_') && { guestId: outgoing.conversation.trim().toUpperCase() }),
      ...(attachment && { attachment }),
      ...(replyTo && { replyTo }),
    })
  } catch (error) {
    console.error('Błąd wysyłania:', error)
    // The server takes no message to an address without an account.
    const hasNoReader = recipientEmail.includes('@') && errorCode(error) === 'permission-denied'
    const blad = hasNoReader ? translate('app.alertUserNotFound') : messageFault(error)
    setAiToast({ type: 'error', message: translate('sek.wsparcieICzat.bladWysylania', { blad }) })
    return false
  }
  if (recipientEmail === supportAddress && text.trim()) void answerAsHelpDesk(text, orgId, user.email)
  return true
}

async function answerAsHelpDesk(question: string, orgId: string, asker: string): Promise<void> {
  try {
    // Its knowledge of the system is long.
    const { handleAISupportResponse } = await import('./helpDesk')
    await handleAISupportResponse(question, orgId, asker)
  } catch (error) {
    console.error('Błąd bota wsparcia:', error)
  }
}

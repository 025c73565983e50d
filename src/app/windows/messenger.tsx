import { LOGO_URL, supportAddress } from '@/core/settings'
import { Messenger } from '@/messaging/chat/Messenger'
import { onAcceptInvitation, onRemovePartner } from '@/messaging/contactNetwork'
import { useIsPhone } from '@/ui/useIsPhone'
import { useText } from '@/ui/useText'
import { useChat } from '../chat/useChat'
import { useMessageNotices } from '../chat/useMessageNotices'
import { useRadar } from '../chat/useRadar'
import { useStatusPoll } from '../chat/useStatusPoll'
import { onRejectInvitation, onRequestLevelChange } from '../handlers/contactHandlers'
import type { BinderProps, Root } from '../root'
import { useActions } from '../useActions'

function openConversation({ setChatRecipient, setIsChatOpen }: Root, id: string): void {
  setChatRecipient(id)
  setIsChatOpen(true)
}

const handlers = { onAcceptInvitation, onRejectInvitation, onRequestLevelChange, onRemovePartner, openConversation }

export default function MessengerBinder({ root }: BinderProps) {
  const { user, contacts, presenceData, setIsAddContactModalOpen } = root
  const { t } = useText('sek.Messenger')
  const isPhone = useIsPhone()
  const { openConversation: onOpen, ...actions } = useActions(root, handlers)
  const { messages, isSettled } = useChat(user)
  useStatusPoll(root)
  useRadar(root)
  useMessageNotices(messages, isSettled, user.email, onOpen)

  const inMenu = root.isSidebarCollapsed ? 'folded' : 'menu'
  const place = root.view === 'super_admin_dashboard' ? 'corner' : isPhone ? 'header' : inMenu

  const helpDesk = {
    uid: 'kelvo-ai-bot',
    email: supportAddress,
    name: t('pomocTechniczna'),
    role: t('wsparcieSystemowe'),
    isExternal: false,
    avatarUrl: new URL(LOGO_URL, location.href).href,
    isOnline: true,
  }

  return (
    <Messenger
      {...actions}
      user={user}
      messages={messages}
      isSettled={isSettled}
      contacts={[helpDesk, ...contacts]}
      presence={presenceData}
      invitations={root.pendingInvitations}
      isOpen={root.isChatOpen}
      setIsOpen={root.setIsChatOpen}
      conversation={root.chatRecipient}
      setConversation={root.setChatRecipient}
      requestConfirm={root.requestConfirm}
      place={place}
      onAddContact={() => setIsAddContactModalOpen(true)}
    />
  )
}

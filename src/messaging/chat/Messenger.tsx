/*
 * Runs the chat: a button with the number of unread messages and, while open, a window with one
 * conversation, a side page or the list. The conversation held by the parent decides first; only
 * when it is empty does the local `page` choose, and `open`, `show` and `press` lead from one to
 * the other. Messages are grouped and counted on each render, since the button needs its number
 * even when the window is closed. Two hooks at the end follow the same messages, one writing read
 * marks and the other playing the tone for new arrivals.
 */
import { Contact, MessageCircle, Settings, UserPlus, UserRound, X } from 'lucide-react'
import { type ReactElement, type ReactNode, useEffect, useRef, useState } from 'react'
import type { RequestConfirm } from '@/ui/confirmRequest'
import type { Stored } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { userPath } from '@/core/database/paths'
import { nazwaLubEmail } from '@/core/people/people'
import type { ChatMessage } from '@/core/records/messages'
import type { Invitation, SessionUser } from '@/core/records/user'
import { supportAddress } from '@/core/settings'
import { formatPhone } from '@/core/contact/phoneNumbers'
import { db, updateDocument } from '@/platform/database'
import { classes } from '@/ui/classes'
import { Count } from '@/ui/Count'
import { IconButton } from '@/ui/IconButton'
import { Modal } from '@/ui/Modal'
import { Notice } from '@/ui/Notice'
import { Popover } from '@/ui/Popover'
import { usePageVisible } from '@/ui/usePageVisible'
import { useText } from '@/ui/useText'
import { conversationsOf, markRead, unreadFrom, useTypingStatuses } from '../chatData'
import { isPresenceActive, type PresenceByEmail } from '../presence'
import { playArrivalTone } from './arrivalTone'
import { ChatAvatar } from './ChatAvatar'
import { ContactsView, type NetworkActions } from './ContactsView'
import * as conversationActions from './conversationActions'
import { buildConversationList, type ChatContact, isChannel } from './conversationEntries'
import { ConversationList } from './ConversationList'
import { ConversationView } from './ConversationView'
import { MessengerHeader } from './MessengerHeader'
import { MessengerSettings } from './MessengerSettings'
import { ProfileView } from './ProfileView'
import { channelReadMarker, chatChannelOf, chatStats, earliestUnread, unreadChannelMessages } from './unread'
import { useComposer } from './useComposer'
import { useDeviceChat } from './useDeviceChat'
import { useDirectory } from './useDirectory'

type Message = Stored<ChatMessage>
/** Where its button stands: in the side menu, in the folded one, in a phone's header, in the corner of the console. */
export type LauncherPlace = 'menu' | 'folded' | 'header' | 'corner'
/**
 * Keeps its value beneath an open conversation and comes into view again once the conversation is
 * emptied.
 */
type Page = 'list' | 'profile' | 'contacts' | 'settings'

interface Props extends NetworkActions {
  user: SessionUser
  /** Oldest first. */
  messages: readonly Message[]
  /** What was there at the start has come: later messages are new ones. */
  isSettled: boolean
  contacts: readonly ChatContact[]
  presence: PresenceByEmail
  invitations: readonly Stored<Invitation>[]
  isOpen: boolean
  setIsOpen: (isOpen: boolean) => void
  /** The open conversation; empty while another page of the window shows. */
  conversation: string
  setConversation: (id: string) => void
  requestConfirm: RequestConfirm
  place: LauncherPlace
}

/** Its button, and the window that it opens. */
export function Messenger(props: Props) {
  const { user, messages, isOpen, setIsOpen, setConversation, contacts, presence, requestConfirm } = props
  const { t } = useText('sek.Messenger')
  const me = user.email
  // Normalised once here, because ConversationView compares it with lower-cased, trimmed
  // addresses.
  const id = toLowerTrimmed(props.conversation)
  const [page, setPage] = useState<Page>('list')
  const device = useDeviceChat(me)
  const { isSoundOff, isMuted } = device.settings
  const composer = useComposer(user, id)
  const { book, lastSeen } = useDirectory(user, isOpen)
  // Typing marks are shown only inside the window, so a closed one passes no address.
  const typing = useTypingStatuses(isOpen ? me : '')

  const conversations = conversationsOf(messages, me)
  // Shared by both counts below, so that they judge by the same marks and the same starting point.
  const reader = { me, znaczniki: user.czatPrzeczytaneDo, najwczesniej: earliestUnread(user.createdAt) }
  const unread = unreadChannelMessages(messages, reader)
  const stats = chatStats(messages, unread.firma, reader, user.aliases)
  // A hidden tab shows nobody anything, and the phone should still be told.
  const isSeen = usePageVisible() && isOpen && !user.isGhost
  // Hooks cannot be called conditionally, so the condition goes into the argument: an empty id
  // marks nothing. When the tab comes back into view the id returns, and what gathered meanwhile
  // is marked then.
  useReadMarks(isSeen ? id : '', user, messages, unread)
  // Gets the messages of all conversations, so the tone also sounds with the window closed. Either
  // of the two switches silences it.
  useArrivalTone(messages, props.isSettled, me, isSoundOff || isMuted)

  // The support address counts as online at all times. For others one fresh sign is enough, from
  // live presence or from the directory's lastSeen.
  function isContactOnline(email: string) {
    const address = toLowerTrimmed(email)
    return (
      address === supportAddress ||
      isPresenceActive(presence[address]?.lastActive) ||
      isPresenceActive(lastSeen[address])
    )
  }

  const entries = isOpen
    ? buildConversationList({
        me,
        conversations,
        contacts,
        aliases: user.aliases,
        book,
        hidden: device.hidden,
        forcedUnread: device.forcedUnread,
        pinned: device.pinned,
        channelCounts: { all: unread.all.length, firma: unread.firma.length },
        isContactOnline,
      })
    : []
  // Undefined while closed, or when the list has no row for this id; that is why the online state
  // of the open conversation also asks `isContactOnline`.
  const entry = entries.find((one) => one.id === id)

  // Opening lifts two marks kept for this device, forced unread and hidden; otherwise the
  // conversation would still be marked or missing on return to the list. It does not open the
  // window, which is left to `press`.
  function open(conversation: string) {
    setConversation(toLowerTrimmed(conversation))
    device.clearForceUnread(conversation)
    device.unhide(toLowerTrimmed(conversation))
  }

  // The conversation must be emptied too, as `content` draws it ahead of any page.
  function show(next: Page) {
    setConversation('')
    setPage(next)
  }

  // The button passes an empty target and gets the list; the note passes the conversation it
  // speaks of.
  function press(target: string) {
    if (target) open(target)
    else show('list')
    setIsOpen(true)
  }

  const close = () => setIsOpen(false)
  // The composer is held here and outlives the conversation view, so a reply begun there has to be
  // dropped on leaving.
  const back = () => {
    composer.clearReply()
    show('list')
  }
  // Replaces the parent's onAddContact within the window, so that adding a contact closes the
  // window first.
  const addContact = () => {
    close()
    props.onAddContact()
  }
  // Made anew on each render, so an action works with the conversations as they stood when it was
  // started.
  const deps = { user, conversations, requestConfirm, setConversation }

  // Takes its trigger as an argument, because the list supplies the element that the menu hangs
  // on.
  const ownMenu = (trigger: ReactElement) => (
    <Popover flush trigger={trigger} className="w-72">
      {(closeMenu) => {
        const row = (icon: ReactNode, label: string, onPress: () => void, count = 0) => (
          <button
            type="button"
            className="popup-row"
            onClick={() => {
              // Closed first, since the action may replace the list in which the menu is anchored.
              closeMenu()
              onPress()
            }}
          >
            {icon}
            <span className="flex-1">{label}</span>
            <Count value={count} tone="danger" />
          </button>
        )
        return (
          <>
            <div className="mb-1 flex items-center gap-3 border-b p-2.25">
              <ChatAvatar name={nazwaLubEmail(user)} avatarUrl={user.avatarUrl} />
              <div className="min-w-0">
                <p className="truncate font-semibold">{nazwaLubEmail(user) || t('uzytkownik')}</p>
                <p className="caption truncate">{me}</p>
                <p className="caption">{formatPhone(user.phone) || t('brakNumeru')}</p>
              </div>
            </div>
            {row(<UserRound size={16} />, t('mojProfil'), () => show('profile'))}
            {row(<Contact size={16} />, t('kontakty'), () => show('contacts'), props.invitations.length)}
            {row(<Settings size={16} />, t('ustawienia'), () => show('settings'))}
            {row(<UserPlus size={16} />, t('dodajPartneraSiec'), addContact)}
          </>
        )
      }}
    </Popover>
  )

  // Contents are functions, so only the chosen page is built. The Record type demands an entry for
  // each further Page. In ContactsView the order counts: `open` and `addContact` come after the
  // spread and so override what the props bring.
  const pages: Record<Exclude<Page, 'list'>, [title: string, content: () => ReactNode]> = {
    profile: [t('mojProfil2'), () => <ProfileView user={user} />],
    contacts: [t('kontaktyISiec'), () => <ContactsView {...props} onOpen={open} onAddContact={addContact} />],
    settings: [t('ustawienia'), () => <MessengerSettings device={device} />],
  }

  function content() {
    if (id) {
      return (
        <ConversationView
          me={me}
          id={id}
          messages={conversations.get(id) ?? []}
          entry={entry}
          contacts={contacts}
          aliases={user.aliases ?? {}}
          book={book}
          isOnline={isChannel(id) || entry?.isOnline === true || isContactOnline(id)}
          typing={typing}
          composer={composer}
          device={device}
          actions={{
            // `deps` is bound here, so the view needs to know only ids and names.
            rename: (one, name) => conversationActions.rename(deps, one, name),
            clearHistory: (one) => conversationActions.clearHistory(deps, one),
            deleteMessage: (one) => conversationActions.deleteMessage(deps, one),
            endGuestChat: (one) => conversationActions.endGuestChat(deps, one),
            escalateToAdvisor: () => conversationActions.escalateToAdvisor(deps),
          }}
          onOpen={open}
          onBack={back}
          onClose={close}
        />
      )
    }
    if (page !== 'list') {
      const [title, draw] = pages[page]
      return (
        <>
          <MessengerHeader title={title} onBack={back} onClose={close} />
          <div className="min-h-0 flex-1 space-y-3 overflow-y-auto overscroll-contain p-3">{draw()}</div>
        </>
      )
    }
    // It counts as loading only while nothing has come at all; messages that arrive before the
    // start is settled are listed at once.
    return (
      <ConversationList
        me={me}
        entries={entries}
        isLoading={!props.isSettled && messages.length === 0}
        pinned={device.pinned}
        book={book}
        isContactOnline={isContactOnline}
        menu={ownMenu}
        hasInvitations={props.invitations.length > 0}
        isMuted={isSoundOff}
        onMute={(isOff) => device.changeSettings({ isSoundOff: isOff })}
        onOpen={open}
        onOpenContacts={() => show('contacts')}
        onAddContact={addContact}
        onDelete={(ids, onDone) =>
          conversationActions.deleteConversations(deps, ids, () => {
            // Done inside the callback and not beforehand, so the rows stay until
            // deleteConversations calls it. Opening such a conversation later brings it back.
            device.hide(ids)
            onDone()
          })
        }
        onClose={close}
      />
    )
  }

  return (
    <>
      <Notice at="chat">
        <Launcher {...stats} place={props.place} isOpen={isOpen} onPress={press} />
      </Notice>
      {isOpen && <MessengerWindow onClose={close}>{content()}</MessengerWindow>}
    </>
  )
}

function MessengerWindow({ onClose, children }: { onClose: () => void; children: ReactNode }) {
  const { t } = useText('sek.Messenger')
  return (
    <Modal
      aria-label={t('komunikator')}
      onDismiss={onClose}
      veilClassName="z-dialog items-start justify-end md:items-end md:p-4"
      className="window overflow-clip max-md:h-full max-md:pt-[env(safe-area-inset-top)] md:h-175 md:max-h-[78dvh] md:w-102 md:rounded-xl"
    >
      {children}
    </Modal>
  )
}

interface LauncherProps {
  place: LauncherPlace
  count: number
  label: string
  targetId: string
  isOpen: boolean
  onPress: (target: string) => void
}

/**
 * The note is keyed by target and count, so going from 'x 1' to 'x 2' mounts a new one with its
 * full time, even if the former was already gone. The folded place draws no note and therefore has
 * no entry in `notePlaces`.
 */
function Launcher({ place, count, label, targetId, isOpen, onPress }: LauncherProps) {
  const { t } = useText('sek.Messenger')
  const button = {
    id: 'guide-komunikator',
    label: t('komunikator'),
    icon: isOpen ? X : MessageCircle,
    count,
    onClick: () => onPress(''),
  }
  return (
    <>
      {count > 0 && place !== 'folded' && (
        <NewMessageNote
          key={`${targetId} ${count}`}
          isSeen={isOpen}
          className={notePlaces[place]}
          label={label}
          onPress={() => onPress(targetId)}
        />
      )}
      {place === 'corner' ? (
        <IconButton {...button} variant="primary" className="size-12 rounded-full shadow-pop [&>svg]:size-5.5" />
      ) : (
        <IconButton {...button} />
      )}
    </>
  )
}

/** It covers no button: in the menu the line that says who is signed in, in a phone's header the product's name. */
const notePlaces = {
  menu: 'absolute inset-x-2 bottom-1.5',
  header: 'absolute inset-y-2 left-3 w-40',
  corner: 'max-w-60',
}

/**
 * One minute, counted from the moment the note is mounted.
 */
const noteMs = 60_000

interface NoteProps {
  label: string
  /** Whoever has opened the messenger is not told of the same message again when he closes it. */
  isSeen: boolean
  onPress: () => void
  className: string
}

/** Goes by itself. The number on the button stays. */
function NewMessageNote({ label, isSeen, onPress, className }: NoteProps) {
  const { t } = useText('sek.Messenger')
  // Starts as over if the messenger is open, so a message that came in while it was open leaves no
  // note after closing.
  const [isOver, setOver] = useState(isSeen)
  // Set while rendering, so React draws again before the note can flash up. The check on isOver
  // keeps this from going round for ever, and closing the messenger does not set it back.
  if (isSeen && !isOver) setOver(true)

  // The empty list lets the time run from mounting, undisturbed by redraws. The clean-up stops the
  // timer when a note with another key takes this one's place.
  useEffect(() => {
    const timer = setTimeout(() => setOver(true), noteMs)
    return () => clearTimeout(timer)
  }, [])
  if (isOver) return null

  return (
    <button
      type="button"
      onClick={onPress}
      className={classes(
        'animate-appear cursor-pointer rounded-lg border bg-raised px-3 py-1 text-left shadow-pop',
        className,
      )}
    >
      <span className="block text-sm font-semibold">{t('nowaWiadomosc')}</span>
      <span className="caption block truncate">{label}</span>
    </button>
  )
}

/** While somebody looks at a conversation, all of it counts as read. Nothing is tried twice: a refusal would go on for ever. */
function useReadMarks(
  id: string,
  { uid, email }: SessionUser,
  messages: readonly Message[],
  unread: ReturnType<typeof unreadChannelMessages>,
) {
  // A ref outlasts redraws without causing any. It lasts as long as the component stays mounted,
  // so a refused message gets another attempt only after a new mounting.
  const tried = useRef(new Set<string>())
  useEffect(() => {
    // Null means a private conversation, where each message is marked by itself; a channel has one
    // marker on the user's document instead.
    const channel = isChannel(id) ? chatChannelOf({ recipientEmail: id }) : null
    const waiting = id ? (channel ? unread[channel] : unreadFrom(messages, email, id)) : []
    // If a and b were tried and c is new, only c is left: a private conversation marks c alone,
    // while a channel writes its marker again.
    const fresh = waiting.filter((message) => !tried.current.has(message.id))
    if (fresh.length === 0) return
    // Recorded before the write starts, so messages changing while it is under way do not send it
    // a second time.
    for (const message of fresh) tried.current.add(message.id)
    // `void` makes the effect return undefined; React would take a returned promise for a
    // clean-up.
    if (!channel) return void markRead(db, fresh)
    // Taken from all messages and not just the fresh ones, because one marker stands for the whole
    // channel.
    const marker = channelReadMarker(messages, channel)
    // The key names this channel's field alone. A failure is only logged, and the next new message
    // in the channel brings another write.
    updateDocument(db, userPath(uid), { [`czatPrzeczytaneDo.${channel}`]: marker }).catch((error: unknown) =>
      console.warn('Nie udało się zapisać znacznika przeczytania kanału:', error),
    )
  }, [id, uid, email, messages, unread])
}

/** Deleting messages and getting as many anew makes no sound. */
function useArrivalTone(messages: readonly Message[], isSettled: boolean, me: string, isMuted: boolean) {
  // Null until the first settled run, which merely notes the number: 40 messages present at the
  // start stay silent.
  const most = useRef<number | null>(null)
  useEffect(() => {
    if (!isSettled) return
    const before = most.current
    // It only rises. After 40, a fall to 38 leaves 40, a return to 40 is silent and 41 sounds. It
    // is noted before the mute check, so turning the sound on does not announce what came in
    // silence.
    most.current = Math.max(before ?? 0, messages.length)
    const last = messages.at(-1)
    if (before === null || messages.length <= before || isMuted || !last) return
    // Only the last message is judged, so several arriving together give one tone, and none if the
    // last is one's own.
    if (toLowerTrimmed(last.senderEmail) !== me) playArrivalTone()
  }, [messages, isSettled, me, isMuted])
}

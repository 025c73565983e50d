/*
 * Draws one open conversation: a header with rename and menu, the scrolling messages, and the
 * composer. The id is compared with lower-cased, trimmed addresses, so it has to arrive in that
 * form. Messages come from the parent, are cut to the newest portion, stripped of repeats and
 * handed to bubbles. A reply travels back through `reply` into the composer, while other changes
 * leave through `actions`, `device` and `onOpen`. The clock behind the typing mark sits in a small
 * component of its own, so its ticks redraw that text and not the message list.
 */
import { Headset, LogOut, MailOpen, Pencil, Pin, PinOff, Trash2 } from 'lucide-react'
import { useEffect, useRef, useState } from 'react'
import type { Stored } from '@/core/database/documents'
import { contactAliasKey, toLowerTrimmed } from '@/core/contact/emails'
import { personLabel } from '@/core/people/people'
import { type ChatMessage, companyChannelId, type KsiazkaAdresowa, type TypingStatus } from '@/core/records/messages'
import { supportAddress } from '@/core/settings'
import { Button } from '@/ui/Button'
import { classes } from '@/ui/classes'
import { Dialog } from '@/ui/Dialog'
import { Menu } from '@/ui/Menu'
import { TextInput } from '@/ui/TextInput'
import { useNow } from '@/ui/useNow'
import { useText } from '@/ui/useText'
import { isTypingIn } from '../chatData'
import { chatDayLabel } from '../chatFormat'
import { ChatAvatar } from './ChatAvatar'
import { Composer } from './Composer'
import { type ChatContact, type ConversationEntry, isChannel } from './conversationEntries'
import { MessageBubble } from './MessageBubble'
import { MessengerHeader } from './MessengerHeader'
import type { ComposerState } from './useComposer'
import type { DeviceChat } from './useDeviceChat'

type Message = Stored<ChatMessage>

/** Bubbles drawn at first, and added on reaching the top. */
const portion = 60
/**
 * Distance from the upper end of the content at which more is added, so the reader meets older
 * messages before he hits the edge.
 */
const nearTopPx = 300

export interface ConversationActions {
  rename: (id: string, name: string) => Promise<boolean>
  clearHistory: (id: string) => void
  deleteMessage: (id: string) => void
  endGuestChat: (id: string) => void
  escalateToAdvisor: () => Promise<void>
}

interface Props {
  me: string
  /** Its key. */
  id: string
  /**
   * Oldest first: the newest is read from the end, and the part to be drawn is cut from there.
   */
  messages: readonly Message[]
  /**
   * Undefined when the list has no row for this id; title and avatar then do without it.
   */
  entry: ConversationEntry | undefined
  contacts: readonly ChatContact[]
  aliases: Readonly<Record<string, string>>
  /**
   * May be null; then nobody is found as a colleague and the composer is told that the user is no
   * director.
   */
  book: KsiazkaAdresowa | null
  /**
   * Before any block is considered; the component turns it off for a blocked contact.
   */
  isOnline: boolean
  typing: readonly TypingStatus[]
  composer: ComposerState
  device: DeviceChat
  actions: ConversationActions
  onOpen: (id: string) => void
  onBack: () => void
  onClose: () => void
}

export function ConversationView(props: Props) {
  const { me, id, entry, book, composer, device, actions, typing, onOpen } = props
  const { t } = useText('sek.Messenger')
  const { t: orgText } = useText('czatOrganizacji')
  const { t: poolText } = useText('rozl')
  const { answer } = composer
  const [isRenaming, setRenaming] = useState(false)
  const colleague = book?.osoby.find(({ email }) => toLowerTrimmed(email) === id)
  const isGuest = id.startsWith('guest_')
  // The first non-empty name wins, and `||` lets an empty alias fall through where `??` would keep
  // it. With alias '', an entry whose name only repeats the id and imie 'Anna' in the book, the
  // title is 'Anna'.
  const title =
    props.aliases[contactAliasKey(id)] ||
    (entry && entry.name !== id ? entry.name : '') ||
    colleague?.imie ||
    personLabel(id, null, { fallback: t('gosc') })
  // Empty for a colleague marked mojeBiuro and for anybody not in the book; the header draws the
  // separating dot only together with an office.
  const office = colleague && !colleague.mojeBiuro ? colleague.biuro : ''
  // Until he is let in again he reads nothing.
  const isSwitchedOff = props.contacts.some(({ email, isBlocked }) => isBlocked && toLowerTrimmed(email) === id)
  // The block outranks presence, so a blocked contact gets no online mark even when props.isOnline
  // is true.
  const isOnline = props.isOnline && !isSwitchedOff
  const isPinned = device.pinned.includes(id)

  // In the company channel an answer goes privately to the sender; elsewhere it stays in the open
  // conversation. The target is passed to `answer` by name, because the composer of this render
  // still belongs to the conversation being left.
  function reply(message: Message) {
    const conversation = id === companyChannelId ? toLowerTrimmed(message.senderEmail) : id
    if (conversation !== id) onOpen(conversation)
    answer(message, conversation)
  }

  return (
    <>
      <MessengerHeader
        onBack={props.onBack}
        onClose={props.onClose}
        title={
          <button
            type="button"
            title={t('zmienNazwe')}
            disabled={isChannel(id)}
            onClick={() => setRenaming(true)}
            className="flex w-full min-w-0 items-center gap-2.5 text-left enabled:cursor-pointer"
          >
            <ChatAvatar id={id} name={title} avatarUrl={entry?.avatarUrl} isOnline={isOnline} />
            <span className="min-w-0">
              <span className="flex items-center gap-1.5">
                <span className="truncate font-semibold">{title}</span>
                {!isChannel(id) && <Pencil size={12} className="flex-none text-muted" />}
              </span>
              <span className="caption block truncate">
                {id === companyChannelId ? (
                  book?.strukturaNazwa || orgText('calaOrganizacja')
                ) : (
                  <>
                    {office && `${office} · `}
                    <Presence id={id} typing={typing} isOnline={isOnline} />
                    {isSwitchedOff && ` · ${poolText('zablokowany')}`}
                  </>
                )}
              </span>
            </span>
          </button>
        }
      >
        {id === supportAddress && (
          <Button size="sm" icon={Headset} title={t('polaczZCzlowiekiem')} onClick={actions.escalateToAdvisor}>
            {t('doradca')}
          </Button>
        )}
        {!isChannel(id) && (
          <Menu
            items={[
              {
                label: isPinned ? t('odepnij') : t('przypnij'),
                icon: isPinned ? PinOff : Pin,
                onSelect: () => device.togglePinned(id),
              },
              {
                label: t('oznaczNieprzeczytane'),
                icon: MailOpen,
                checked: device.forcedUnread.includes(id),
                onSelect: () => device.toggleForceUnread(id),
              },
              isGuest && { label: t('zakonczRozmowe'), icon: LogOut, onSelect: () => actions.endGuestChat(id) },
              {
                label: t('wyczyscHistorie'),
                icon: Trash2,
                danger: true,
                onSelect: () => actions.clearHistory(id),
              },
            ]}
          />
        )}
      </MessengerHeader>
      <MessageArea
        key={id}
        me={me}
        id={id}
        messages={props.messages}
        contacts={props.contacts}
        aliases={props.aliases}
        book={book}
        isCompact={device.settings.compactMode}
        wallpaper={device.settings.wallpaper}
        onReply={reply}
        onDelete={actions.deleteMessage}
        onOpen={onOpen}
      />
      <Composer
        composer={composer}
        conversation={id}
        isDirector={book?.czyDyrektor === true}
        enterToSend={device.settings.enterToSend}
      />
      {isRenaming && (
        <AliasEditor title={title} onSave={(name) => actions.rename(id, name)} onClose={() => setRenaming(false)} />
      )}
    </>
  )
}

/**
 * Typing is asked first, so it can show even while isOnline is false.
 */
function Presence({ id, typing, isOnline }: { id: string; typing: readonly TypingStatus[]; isOnline: boolean }) {
  const { t } = useText('sek.Messenger')
  // The clock is drawn anew each second, and a fresh mark may be younger than its last stroke.
  const now = useNow(1000).getTime()
  if (isTypingIn(typing, id, now)) return <span className="text-success-text">{t('pisze')}</span>
  return isOnline ? t('online') : t('offline')
}

interface AreaProps extends Pick<Props, 'me' | 'id' | 'messages' | 'contacts' | 'aliases' | 'book' | 'onOpen'> {
  isCompact: boolean
  wallpaper: 'default' | 'soft' | 'dark'
  onReply: (message: Message) => void
  onDelete: (id: string) => void
}

/**
 * Indexed directly with the wallpaper setting and no fallback, so each value of
 * AreaProps.wallpaper needs a class here.
 */
const wallpapers = { default: 'bg-canvas', soft: 'bg-info-soft', dark: 'bg-[#1b2130]' }

/** Sent twice by a shaky line, it shows once. */
function withoutDoubles(messages: readonly Message[]): Message[] {
  // Lives for one call, so repeats are judged only among the messages passed in.
  const seen = new Set<string>()
  return messages.filter((message) => {
    const { id, senderEmail, text, attachment, timestamp } = message
    // JSON keeps the fields apart, where plain joining would make 'a' + 'bc' equal to 'ab' + 'c'.
    // The same text from one sender with seconds 100 and 100 merges; with 100 and 101 both stay. A
    // message without a timestamp puts its own id in the key, so two equal ones still waiting both
    // show.
    const key = JSON.stringify([senderEmail, text, attachment?.url, timestamp?.seconds ?? id])
    // `add` returns the Set, which is truthy, so the first of equal messages is recorded and kept
    // in one step and later ones are dropped.
    return !seen.has(key) && seen.add(key)
  })
}

/**
 * The parent keys it by conversation id, so changing the conversation mounts a new one: `drawn`
 * falls back to one portion and the scroll starts over.
 */
function MessageArea(props: AreaProps) {
  const { me, id, messages, contacts, aliases, book, onReply } = props
  const { t } = useText('sek.Messenger')
  // Counts messages before repeats are removed, so fewer bubbles may appear: 60 taken with 2
  // repeats among them leave 58.
  const [drawn, setDrawn] = useState(portion)
  const area = useRef<HTMLDivElement>(null)
  // The cut comes first, which keeps the search for repeats as small as what is drawn. With 25
  // messages, slice(-60) simply gives all 25.
  const shown = withoutDoubles(messages.slice(-drawn))
  // An id rather than the array, so the effect below runs when the last message changes, but not
  // when an older one is altered or another portion is drawn. Undefined in an empty conversation.
  const newest = messages.at(-1)?.id

  // In a reversed column, top 0 is the lower end, where the newest message stands.
  useEffect(() => {
    // Not returned: newer browsers give a promise, which React would call as a clean-up.
    void area.current?.scrollTo({ top: 0, behavior: 'smooth' })
  }, [newest])

  // An empty result hides the name line of the bubble: outside channels, and above one's own
  // messages. Otherwise the user's alias comes first and the bare address label last, with the
  // name carried by the message just before it.
  function senderOf({ senderEmail, senderName }: Message): string {
    const address = toLowerTrimmed(senderEmail)
    if (!isChannel(id) || address === me) return ''
    const contact = contacts.find(({ email }) => toLowerTrimmed(email) === address)
    const colleague = book?.osoby.find(({ email }) => toLowerTrimmed(email) === address)
    return aliases[contactAliasKey(address)] || contact?.name || colleague?.imie || senderName || personLabel(address)
  }

  return (
    // Turned round, so that it opens at its end, and older messages added above do not move what is being read.
    <div
      ref={area}
      onScroll={({ currentTarget: { scrollTop, scrollHeight, clientHeight } }) => {
        // scrollTop is 0 at the lower end and negative further up, so the sum is what remains
        // above. With a height of 2000, a view of 500 and scrollTop -1300 it is 200, under the
        // limit of 300.
        const above = scrollHeight - clientHeight + scrollTop
        // Growth stops once everything is covered: for 130 messages `drawn` goes 60, 120, 180, and
        // the slice then returns them all.
        if (above < nearTopPx && drawn < messages.length) setDrawn(drawn + portion)
      }}
      className={classes(
        'flex min-h-0 flex-1 flex-col-reverse overflow-y-auto overscroll-contain p-3',
        wallpapers[props.wallpaper],
      )}
    >
      <ol className={classes('flex flex-col', props.isCompact ? 'gap-1' : 'gap-2')}>
        {shown.length === 0 && (
          <li className="mx-auto rounded-full bg-raised px-3 py-1 text-sm text-muted">{t('brakWiadomosci')}</li>
        )}
        {shown.map((message, place) => {
          // Where no day label can be had, the message is filed under today.
          const day = chatDayLabel(message.timestamp) || t('dzisiaj')
          const before = shown[place - 1]
          // Both sides use the same fallback; without it, an unlabelled message after one of today
          // would get a second heading. The first drawn message has a heading in any case.
          const isNewDay = !before || (chatDayLabel(before.timestamp) || t('dzisiaj')) !== day
          // Only the sender is normalised, so `me` must come in lower-cased and trimmed. In the
          // company channel this also withdraws the reply, which would otherwise open a
          // conversation with oneself.
          const isOwn = toLowerTrimmed(message.senderEmail) === me
          return (
            <li key={message.id} className="contents">
              {isNewDay && (
                <p className="mx-auto my-1 rounded-full bg-raised px-3 py-0.5 text-xs text-muted shadow-xs">{day}</p>
              )}
              <MessageBubble
                message={message}
                isOwn={isOwn}
                sender={senderOf(message)}
                isCompact={props.isCompact}
                onReply={isOwn && id === companyChannelId ? undefined : onReply}
                onDelete={props.onDelete}
                onOpenConversation={props.onOpen}
              />
            </li>
          )
        })}
      </ol>
    </div>
  )
}

interface AliasProps {
  title: string
  onSave: (name: string) => Promise<boolean>
  onClose: () => void
}

/**
 * Mounted anew at each opening, so the field starts with the title shown at that moment, and a
 * title changing meanwhile does not overwrite the typing.
 */
function AliasEditor({ title, onSave, onClose }: AliasProps) {
  const { t } = useText('sek.Messenger')
  const [name, setName] = useState(title)
  return (
    <Dialog
      size="sm"
      icon={Pencil}
      title={t('zmienNazwe')}
      onClose={onClose}
      submitLabel={t('zapiszZmiany')}
      onSubmit={async () => {
        // A blank name closes without saving. ' Anna ' is saved as 'Anna', and the dialog closes
        // only if the save resolves to true; on false it stays open with what was typed.
        if (!name.trim() || (await onSave(name.trim()))) onClose()
      }}
    >
      <p className="text-muted">{t('ustawWlasnaNazweDlaTegoKontaktu')}</p>
      <TextInput aria-label={t('zmienNazwe')} placeholder={t('wpiszNowaNazwe')} value={name} onChange={setName} />
    </Dialog>
  )
}

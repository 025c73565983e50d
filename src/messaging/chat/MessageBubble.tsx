/*
 * Draws one message as a bubble with sender, quotation, attachment, text and time, and a menu
 * beside it. The text is split by `messageParts` into plain pieces, outside links and buttons that
 * open a conversation; an attachment goes either to the audio player or to the file tile. Both
 * pass its address through `attachmentLink` and turn an empty result into undefined, so that React
 * leaves the attribute out. The bubble holds no state of its own and reports each choice through
 * its callbacks.
 */
import { Check, CheckCheck, Clock, Copy, Ellipsis, FileText, Reply, Trash2 } from 'lucide-react'
import type { Stored } from '@/core/database/documents'
import { formatFileSize } from '@/core/limits/fileRules'
import type { ChatAttachment, ChatMessage, ReplyReference } from '@/core/records/messages'
import { classes } from '@/ui/classes'
import { copyText } from '@/ui/copyText'
import { IconButton } from '@/ui/IconButton'
import { Menu } from '@/ui/Menu'
import { useNow } from '@/ui/useNow'
import { useText } from '@/ui/useText'
import { formatChatTime } from '../chatFormat'
import { attachmentLink, messageParts } from './messageParts'

interface Props {
  message: Stored<ChatMessage>
  isOwn: boolean
  /** Above somebody else's message, where several write. */
  sender: string
  isCompact: boolean
  /**
   * When left out, the menu has no reply entry.
   */
  onReply?: (message: Stored<ChatMessage>) => void
  onDelete: (id: string) => void
  onOpenConversation: (email: string) => void
}

export function MessageBubble({ message, isOwn, sender, isCompact, onReply, onDelete, onOpenConversation }: Props) {
  const { t } = useText('sek.Messenger')
  const { id, text, attachment, timestamp, read } = message
  // The reference may hang on the message or on its attachment; the message's own wins if both are
  // there.
  const quoted = message.replyTo ?? attachment?.replyTo
  // Either sign is enough. Comparing with true turns a missing attachment into a plain false.
  const isVoice = attachment?.isVoiceMessage === true || attachment?.type.startsWith('audio/') === true
  // A missing timestamp means waiting, whatever `read` says; only then does `read` choose between
  // one tick and two. The icon needs a capital letter, since JSX takes a lower-case name for an
  // HTML tag.
  const [State, state] = !timestamp ? [Clock, t('czeka')] : read ? [CheckCheck, t('odczytana')] : [Check, t('wyslana')]

  return (
    <div className={classes('group/bubble flex items-start gap-1', isOwn ? 'flex-row-reverse' : '')}>
      <div
        className={classes(
          'max-w-[82%] min-w-0 rounded-lg shadow-xs',
          isCompact ? 'px-2.5 py-1 text-sm' : 'px-3 py-2',
          isOwn ? 'bg-accent-soft text-text' : 'bg-raised',
        )}
      >
        {sender && <p className="text-xs font-semibold text-accent-text">{sender}</p>}
        {quoted && <Quote quoted={quoted} />}
        {attachment && (isVoice ? <VoiceMessagePlayer address={attachment.url} /> : <ChatFile file={attachment} />)}
        {text && (
          <p className="wrap-anywhere whitespace-pre-wrap">
            {messageParts(text).map((part, index) => {
              // A bare string needs no React key. The index serves for the others, because the
              // parts are cut afresh from the text and hold no state.
              if (part.kind === 'text') return part.text
              // The same text is both address and label. With noopener the opened page gets no
              // handle on this window.
              if (part.kind === 'link') {
                return (
                  <a key={index} href={part.text} target="_blank" rel="noopener noreferrer" className="link">
                    {part.text}
                  </a>
                )
              }
              // Whatever is neither text nor link is taken as an address to write to, and handed
              // on as it stands in the message.
              return (
                <button
                  key={index}
                  type="button"
                  className="link"
                  title={t('kliknijAbyRozpoczacCzatPrywatnyZ', { part: part.text })}
                  onClick={() => onOpenConversation(part.text)}
                >
                  {part.text}
                </button>
              )
            })}
          </p>
        )}
        <p className="num flex items-center justify-end gap-1 text-2xs text-muted">
          {formatChatTime(timestamp)}
          {isOwn && <State size={12} role="img" aria-label={state} />}
        </p>
      </div>
      <Menu
        align={isOwn ? 'end' : 'start'}
        trigger={
          <IconButton
            label={t('menu')}
            icon={Ellipsis}
            size="sm"
            className="not-touch:opacity-0 group-hover/bubble:opacity-100 focus-visible:opacity-100 data-popup-open:opacity-100"
          />
        }
        items={[
          { label: t('kopiuj'), icon: Copy, onSelect: () => void copyText(text) },
          onReply !== undefined && { label: t('odpowiedz'), icon: Reply, onSelect: () => onReply(message) },
          isOwn && { label: t('usun'), icon: Trash2, danger: true, onSelect: () => onDelete(id) },
        ]}
      />
    </div>
  )
}

/**
 * An empty name or text gives way to a general word, so a quoted message that was only an
 * attachment still leaves a line to read.
 */
export function Quote({ quoted }: { quoted: ReplyReference }) {
  const { t } = useText('sek.Messenger')
  return (
    <blockquote className="mb-1 border-l-2 border-accent pl-2 text-xs text-muted">
      <p className="truncate">
        {t('odpowiedzDo')} <b className="font-semibold">{quoted.senderName || t('uzytkownik')}</b>
      </p>
      <p className="truncate">{quoted.text || t('zalacznik')}</p>
    </blockquote>
  )
}

/**
 * With preload off, the browser is asked to fetch a recording only when it is played, which
 * matters when many are drawn at once. Browsers that do not know controlsList ignore it and show
 * their usual buttons.
 */
function VoiceMessagePlayer({ address }: { address: string }) {
  const { t } = useText('sek.Messenger')
  return (
    <figure className="my-1 space-y-1">
      <figcaption className="text-sm font-medium">{t('wiadomoscGlosowa')}</figcaption>
      <audio
        controls
        controlsList="nodownload noplaybackrate"
        preload="none"
        src={attachmentLink(address) || undefined}
        className="h-10 w-60 max-w-full"
      />
    </figure>
  )
}

function ChatFile({ file: { url, name, type, size, expiresAt } }: { file: ChatAttachment }) {
  const { t } = useText('sek.Messenger')
  // Taken from the clock hook, so a tile that stays on the screen can turn into the expired note
  // without new data.
  const now = useNow().getTime()
  // A file without expiresAt does not expire here. A date that cannot be read parses to NaN, for
  // which the comparison is false, so the file stays on offer. At the exact moment of expiry it is
  // still shown.
  if (expiresAt && now > Date.parse(expiresAt)) return <p className="text-muted italic">{t('plikWygasl')}</p>
  const link = attachmentLink(url) || undefined
  // Serves only as a yes or no. A picture without a usable link falls back to the tile with name
  // and size, instead of a broken image.
  const isPicture = type === 'image' && link

  return (
    <a
      href={link}
      target="_blank"
      rel="noopener noreferrer"
      className={classes('my-1 block rounded-md', !isPicture && 'flex items-center gap-2 border bg-surface p-2')}
    >
      {isPicture ? (
        <img src={link} alt={name} className="max-h-55 max-w-full rounded-md" />
      ) : (
        <>
          <FileText size={20} className="flex-none text-muted" />
          <span className="min-w-0">
            <span className="line-clamp-2 font-medium wrap-anywhere">{name}</span>
            <span className="caption">{formatFileSize(size)}</span>
          </span>
        </>
      )}
    </a>
  )
}

import { BellOff, BellRing, Contact, Menu as MenuIcon, Star, Trash2, UserPlus } from 'lucide-react'
import { type ReactElement, type ReactNode, useState } from 'react'
import { toLowerTrimmed } from '@/core/contact/emails'
import { searched, searchTest } from '@/ui/nameSearch'
import type { KsiazkaAdresowa } from '@/core/records/messages'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Checkbox } from '@/ui/Checkbox'
import { classes } from '@/ui/classes'
import { Count } from '@/ui/Count'
import { IconButton } from '@/ui/IconButton'
import { Loading } from '@/ui/Loading'
import { toggled } from '@/ui/option'
import { SearchInput } from '@/ui/SearchInput'
import { Tabs } from '@/ui/Tabs'
import { useText } from '@/ui/useText'
import { chatDayLabel } from '../chatFormat'
import { AddressBook } from './AddressBook'
import { ChatAvatar } from './ChatAvatar'
import { type ConversationEntry, isChannel, isFixedConversation } from './conversationEntries'
import { MessengerHeader } from './MessengerHeader'

interface Props {
  me: string
  entries: readonly ConversationEntry[]
  isLoading: boolean
  pinned: readonly string[]
  book: KsiazkaAdresowa | null
  isContactOnline: (email: string) => boolean
  /** The person's own menu. */
  menu: (trigger: ReactElement) => ReactNode
  hasInvitations: boolean
  isMuted: boolean
  onMute: (isMuted: boolean) => void
  onOpen: (id: string) => void
  onOpenContacts: () => void
  onAddContact: () => void
  onDelete: (ids: readonly string[], onDone: () => void) => void
  onClose: () => void
}

export function ConversationList(props: Props) {
  const { entries, book, isMuted, onOpen } = props
  const { t } = useText('sek.Messenger')
  const { t: orgText } = useText('czatOrganizacji')
  const [search, setSearch] = useState('')
  const [tab, setTab] = useState('biuro')
  const [selected, setSelected] = useState<string[] | null>(null)
  const hasStructure = book?.tryb === 'struktura'
  const isOrganisation = hasStructure && tab === 'organizacja'

  const isFound = searchTest(search)
  const shown = entries.filter(({ name, id }) => isFound(searched([name, id])))

  function press(id: string) {
    if (!selected) onOpen(id)
    else if (!isFixedConversation(id)) setSelected(toggled(selected, id))
  }

  const conversations = (
    <>
      <Button
        size="sm"
        variant="ghost"
        pressed={selected !== null}
        className="m-2 self-start"
        onClick={() => setSelected(selected ? null : [])}
      >
        {selected ? t('anulujZarzadzanie') : t('zarzadzajRozmowami')}
      </Button>
      {props.isLoading && <Loading text={t('wczytuje')} />}
      {!props.isLoading && shown.length <= 1 && (
        <p className="px-4 py-2 text-muted">{t('twojaListaCzatowJestPusta')}</p>
      )}
      <ul>
        {shown.map((entry) => (
          <li key={entry.id} className="flex items-center">
            {selected && !isFixedConversation(entry.id) && (
              <Checkbox
                className="pl-3"
                aria-label={entry.name}
                checked={selected.includes(entry.id)}
                onChange={() => press(entry.id)}
              />
            )}
            <ConversationRow
              me={props.me}
              entry={entry}
              isStarred={props.pinned.includes(entry.id)}
              isSelected={selected?.includes(entry.id) === true}
              onPress={() => press(entry.id)}
            />
          </li>
        ))}
      </ul>
    </>
  )

  return (
    <>
      <MessengerHeader
        title={t('czaty')}
        leading={props.menu(<IconButton label={t('menu')} icon={MenuIcon} />)}
        onClose={props.onClose}
      >
        {props.hasInvitations && (
          <IconButton label={t('kontakty')} icon={Contact} count={1} onClick={props.onOpenContacts} />
        )}
        <IconButton label={t('dodajPartnera')} icon={UserPlus} onClick={props.onAddContact} />
        <IconButton
          label={isMuted ? t('wlaczDzwiek') : t('wyciszDzwiek')}
          icon={isMuted ? BellOff : BellRing}
          onClick={() => props.onMute(!isMuted)}
        />
      </MessengerHeader>
      <div className="space-y-2 border-b px-3 py-2">
        <SearchInput
          placeholder={isOrganisation ? orgText('szukajOsoby') : t('szukaj')}
          value={search}
          onChange={setSearch}
        />
        {hasStructure && (
          <Tabs
            label={t('rozmowy')}
            options={[
              { value: 'biuro', label: orgText('mojeBiuro') },
              { value: 'organizacja', label: orgText('calaOrganizacja') },
            ]}
            value={tab}
            onChange={(next) => {
              setTab(next)
              setSelected(null)
            }}
          />
        )}
      </div>
      <div className="flex min-h-0 flex-1 flex-col overflow-y-auto overscroll-contain">
        {isOrganisation && book ? (
          <AddressBook
            book={book}
            search={search}
            isContactOnline={props.isContactOnline}
            onOpen={(email) => {
              setTab('biuro')
              setSearch('')
              onOpen(email)
            }}
          />
        ) : (
          conversations
        )}
      </div>
      {selected && selected.length > 0 && !isOrganisation && (
        <footer className="border-t p-3">
          <Button
            block
            size="lg"
            variant="danger"
            icon={Trash2}
            onClick={() => props.onDelete(selected, () => setSelected(null))}
          >
            {t('wyczyscZaznaczoneCzatyN', { n: selected.length })}
          </Button>
        </footer>
      )}
    </>
  )
}

interface RowProps {
  me: string
  entry: ConversationEntry
  isStarred: boolean
  isSelected: boolean
  onPress: () => void
}

function ConversationRow({ me, entry, isStarred, isSelected, onPress }: RowProps) {
  const { t } = useText('sek.Messenger')
  const { id, name, type, lastMsg, unreadCount, isInternal } = entry
  const isOwn = lastMsg && toLowerTrimmed(lastMsg.senderEmail) === me
  const preview = lastMsg && (lastMsg.text || (lastMsg.attachment ? t('zalacznik2') : '...'))

  return (
    <button
      type="button"
      onClick={onPress}
      className={classes(
        'flex min-w-0 flex-1 cursor-pointer items-center gap-3 px-3 py-2 text-left hover:bg-fill',
        isSelected && 'bg-accent-soft',
      )}
    >
      <ChatAvatar id={id} name={name} avatarUrl={entry.avatarUrl} isOnline={entry.isOnline} />
      <span className="min-w-0 flex-1">
        <span className="flex items-center gap-1.5">
          <span className="truncate font-medium">{name}</span>
          {isStarred && <Star size={12} className="flex-none fill-current text-warning" />}
          {type === 'guest' ? (
            <Badge tone="info">{t('goscWww')}</Badge>
          ) : (
            !isInternal && !isChannel(id) && <Badge>{t('zewn')}</Badge>
          )}
          <span className="caption ml-auto flex-none">{lastMsg && chatDayLabel(lastMsg.timestamp)}</span>
        </span>
        <span className="flex items-center gap-2">
          <span
            className={classes(
              'min-w-0 flex-1 truncate text-sm',
              unreadCount > 0 ? 'font-semibold text-text' : 'text-muted',
              !preview && 'italic',
            )}
          >
            {preview ? `${isOwn ? `${t('ty')} ` : ''}${preview}` : t('rozpocznijRozmowe')}
          </span>
          <Count value={unreadCount} tone="success" />
        </span>
      </span>
    </button>
  )
}

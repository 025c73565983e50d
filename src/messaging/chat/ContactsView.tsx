import { UserMinus, UserPlus } from 'lucide-react'
import type { Stored } from '@/core/database/documents'
import { peopleToChoose } from '@/core/people/people'
import type { ContactAccessLevel, Invitation } from '@/core/records/user'
import { Badge } from '@/ui/Badge'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { firstClickOnly } from '@/ui/firstClickOnly'
import { IconButton } from '@/ui/IconButton'
import { Segments } from '@/ui/Segments'
import { useText } from '@/ui/useText'
import { ChatAvatar } from './ChatAvatar'
import type { ChatContact } from './conversationEntries'

export interface NetworkActions {
  onAcceptInvitation: (invitation: Stored<Invitation>) => Promise<void>
  onRejectInvitation: (id: string) => Promise<void>
  onRequestLevelChange: (email: string, uid: string, level: ContactAccessLevel) => void
  onRemovePartner: (email: string) => void
  onAddContact: () => void
}

interface Props extends NetworkActions {
  contacts: readonly ChatContact[]
  invitations: readonly Stored<Invitation>[]
  /** Opens the conversation with somebody. */
  onOpen: (email: string) => void
}

/** The office's people, the partners from other offices, and who wants to become one. */
export function ContactsView({ contacts, invitations, onOpen, ...actions }: Props) {
  const { t } = useText('sek.Messenger')
  const partners = contacts.filter(({ isExternal }) => isExternal)
  const colleagues = peopleToChoose(contacts).filter(({ isExternal }) => !isExternal)

  return (
    <>
      {invitations.length > 0 && (
        <Card title={t('noweProsbyN', { n: invitations.length })}>
          <ul className="space-y-4" {...firstClickOnly}>
            {invitations.map((invitation) => (
              <InvitationCard key={invitation.id} invitation={invitation} {...actions} />
            ))}
          </ul>
        </Card>
      )}
      <Card title={t('twojeBiuro')}>
        <ul className="space-y-3">
          {colleagues.map((contact) => (
            <li key={contact.email}>
              <Person contact={contact} text={contact.role || t('doradca')} onOpen={onOpen} />
            </li>
          ))}
        </ul>
      </Card>
      <Card
        title={t('twojaSiecPartnerow')}
        actions={<IconButton label={t('dodajPartnera')} icon={UserPlus} onClick={actions.onAddContact} />}
      >
        {partners.length === 0 && <p className="text-muted">{t('brakPartnerowZewnetrznych')}</p>}
        <ul className="space-y-4">
          {partners.map((partner) => (
            <li key={partner.email} className="space-y-2">
              <div className="flex items-center gap-3">
                <Person contact={partner} text={partner.email} onOpen={onOpen} />
                <IconButton
                  variant="danger-quiet"
                  label={t('usunPartnera')}
                  icon={UserMinus}
                  onClick={() => actions.onRemovePartner(partner.email)}
                />
              </div>
              <Segments
                block
                label={t('zmianaRelacji')}
                options={[
                  { value: 'chat', label: t('chat') },
                  { value: 'support', label: t('wsparcie') },
                ]}
                value={partner.accessLevel ?? 'chat'}
                onChange={(level) =>
                  level !== partner.accessLevel &&
                  actions.onRequestLevelChange(partner.email, partner.uid, level as ContactAccessLevel)
                }
              />
            </li>
          ))}
        </ul>
      </Card>
    </>
  )
}

function Person({ contact, text, onOpen }: Pick<Props, 'onOpen'> & { contact: ChatContact; text: string }) {
  const { name, email, avatarUrl, isOnline } = contact
  return (
    <button type="button" className="popup-row min-w-0 flex-1 gap-3" onClick={() => onOpen(email)}>
      <ChatAvatar name={name} avatarUrl={avatarUrl} isOnline={isOnline} />
      <Named name={name || email} text={text} />
    </button>
  )
}

function Named({ name, text }: { name: string; text: string }) {
  return (
    <div className="min-w-0 flex-1">
      <p className="truncate font-medium">{name}</p>
      <p className="caption truncate">{text}</p>
    </div>
  )
}

type CardProps = Pick<NetworkActions, 'onAcceptInvitation' | 'onRejectInvitation'> & { invitation: Stored<Invitation> }

function InvitationCard({ invitation, onAcceptInvitation, onRejectInvitation }: CardProps) {
  const { t } = useText('sek.Messenger')
  const { id, type, senderName, senderEmail, requestedLevel } = invitation
  const isLevelChange = type === 'level_change_request'
  const level = requestedLevel === 'full' ? 'PARTNER' : requestedLevel === 'support' ? 'WSPARCIE' : 'CHAT'

  return (
    <li className="space-y-2">
      <div className="flex items-center gap-3">
        <ChatAvatar name={senderName} />
        <Named name={senderName} text={senderEmail} />
        {isLevelChange && <Badge tone="info">{t('zmianaRelacji')}</Badge>}
      </div>
      {isLevelChange && (
        <p>
          {t('nowyPoziom')} <b className="font-semibold">{level}</b>
        </p>
      )}
      <div className="flex gap-2 *:flex-1">
        <Button onClick={() => onRejectInvitation(id)}>{t('odrzuc')}</Button>
        <Button variant="primary" onClick={() => onAcceptInvitation(invitation)}>
          {isLevelChange ? t('zgadzamSie') : t('akceptuj')}
        </Button>
      </div>
    </li>
  )
}

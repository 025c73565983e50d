import { Globe, Search } from 'lucide-react'
import { useState } from 'react'
import type { ContactAccessLevel } from '@/core/records/user'
import { Avatar } from '@/ui/Avatar'
import { Dialog } from '@/ui/Dialog'
import { Field } from '@/ui/Field'
import { RadioGroup } from '@/ui/RadioGroup'
import { TextInput } from '@/ui/TextInput'
import { useText } from '@/ui/useText'
import type { FoundContact } from './contactNetwork'

interface Props {
  onSearch: (email: string) => Promise<FoundContact | null>
  /** False when the invitation was not sent. */
  onInvite: (found: FoundContact, level: ContactAccessLevel) => Promise<boolean>
  onClose: () => void
}

/** Finds a user of another office by his exact address and invites him to the contact network. */
export function OknoDodaniaKontaktu({ onSearch, onInvite, onClose }: Props) {
  const { t } = useText('sek.OknoDodaniaKontaktu')
  const [email, setEmail] = useState('')
  const [found, setFound] = useState<FoundContact | null>(null)
  const [level, setLevel] = useState<ContactAccessLevel>('chat')

  if (!found) {
    return (
      <Dialog
        needsConnection
        size="sm"
        key="search"
        icon={Globe}
        title={t('tytul')}
        onClose={onClose}
        onSubmit={async () => setFound(await onSearch(email))}
        submitLabel={t('szukaj')}
        submitDisabled={!email.trim()}
      >
        <div className="space-y-1">
          <h3 className="font-semibold">{t('wyszukajPartnera')}</h3>
          <p className="text-muted">{t('wpiszDokladnyAdres')}</p>
        </div>
        <Field label={t('emailUzytkownika')} required>
          <TextInput type="email" icon={Search} placeholder="partner@firma.pl" value={email} onChange={setEmail} />
        </Field>
      </Dialog>
    )
  }

  const backToSearch = () => {
    setFound(null)
    setEmail('')
  }
  return (
    <Dialog
      needsConnection
      size="sm"
      key="invite"
      icon={Globe}
      title={t('tytul')}
      dirty={false}
      onClose={backToSearch}
      onSubmit={async () => {
        if (await onInvite(found, level)) onClose()
      }}
      submitLabel={t('dodajDoListy')}
    >
      <div className="flex items-center gap-3">
        <Avatar size="lg" name={found.name} />
        <div className="min-w-0">
          <p className="font-semibold">{found.name}</p>
          <p className="wrap-anywhere text-muted">{found.email}</p>
          <p className="caption">{t('znalezionoWBazie')}</p>
        </div>
      </div>
      <RadioGroup
        stacked
        label={t('wybierzPoziom')}
        options={[
          { value: 'chat', label: t('poziomChat'), hint: t('poziomChatOpis') },
          { value: 'support', label: t('poziomWsparcie'), hint: t('poziomWsparcieOpis') },
        ]}
        value={level}
        onChange={(value) => setLevel(value as ContactAccessLevel)}
      />
    </Dialog>
  )
}

/*
 * Shows who the user is, with his email and support PIN, and offers separate forms for the name
 * and the phone, plus a backup button. Each form has its own draft and its own handler, so saving
 * the name does not send a half-typed phone. The heading reads from the user passed in, not from
 * the drafts, so it changes only when that record does.
 */
import { Download } from 'lucide-react'
import { useState } from 'react'
import { privateUsersCollection } from '@/core/database/paths'
import { nazwaLubEmail } from '@/core/people/people'
import type { PrivateUserData, SessionUser } from '@/core/records/user'
import { roleLabel } from '@/core/people/roles'
import type { ActionReport } from '@/ui/toastMessage'
import { Avatar } from '@/ui/Avatar'
import { Button } from '@/ui/Button'
import { CopyButton } from '@/ui/CopyButton'
import { Fact } from '@/ui/Fact'
import { Field } from '@/ui/Field'
import { TextInput } from '@/ui/TextInput'
import { useDocument } from '@/ui/useLive'
import { useText } from '@/ui/useText'
import { AccountForm } from './AccountForm'

interface Props {
  user: SessionUser
  /**
   * The form trims only to see whether the field is blank; this handler and onPhone get the text
   * exactly as typed.
   */
  onRename: (name: string) => Promise<ActionReport>
  onPhone: (phone: string) => Promise<ActionReport>
  onBackup: () => Promise<void>
}

export function ProfileTab({ user, onRename, onPhone, onBackup }: Props) {
  const { t } = useText('app')
  // A second translator without a section, for the one key below that is written with its full
  // path.
  const { t: text } = useText()
  // Both drafts start from the user at mount; a later change of the record does not overwrite what
  // is being typed.
  const [name, setName] = useState(user.name)
  // A missing phone becomes '' so that the input has a string from the start. A blank phone cannot
  // be submitted, so this form replaces a number but does not remove one.
  const [phone, setPhone] = useState(user.phone ?? '')
  // For a ghost user null is passed instead of a path, so his private record is not asked for.
  const { record: secrets } = useDocument<PrivateUserData>(user.isGhost ? null : [privateUsersCollection, user.uid])
  // The private record's PIN wins, and the user's own field serves while that record is absent or
  // has none. Only null and undefined fall through: an empty PIN in the private record stays empty
  // and hides the whole block.
  const supportPin = secrets?.supportPin ?? user.supportPin

  return (
    <div className="flex flex-col gap-4">
      <div className="flex items-center gap-3">
        <Avatar name={nazwaLubEmail(user)} size="lg" active />
        <div className="min-w-0">
          <p className="truncate font-semibold">{nazwaLubEmail(user)}</p>
          <p className="caption">{roleLabel(user.role)}</p>
        </div>
      </div>
      <Fact label={t('accountEmail')}>{user.email}</Fact>
      {supportPin && (
        <div className="rounded-md bg-fill px-3 pt-1 pb-2">
          <Fact label={t('accountSupportPin')} actions={<CopyButton text={supportPin} />}>
            <span className="num">{supportPin}</span>
          </Fact>
          <p className="caption">{t('accountSupportPinDesc')}</p>
        </div>
      )}
      <div className="grid items-start gap-4 md:grid-cols-2">
        <AccountForm submitLabel={t('settingsSaveName')} submitDisabled={!name.trim()} onSubmit={() => onRename(name)}>
          <Field label={t('settingsDisplayName')}>
            <TextInput autoComplete="name" maxLength={200} value={name} onChange={setName} />
          </Field>
        </AccountForm>
        <AccountForm
          submitLabel={text('sek.EkranNumeruTelefonu.zapiszNumer')}
          submitDisabled={!phone.trim()}
          onSubmit={() => onPhone(phone)}
        >
          <Field label={t('accountPhone')}>
            <TextInput
              type="tel"
              autoComplete="tel"
              maxLength={40}
              placeholder={t('accountPhoneEmpty')}
              value={phone}
              onChange={setPhone}
            />
          </Field>
        </AccountForm>
      </div>
      <div className="flex items-center justify-between gap-3 border-t pt-4">
        <div>
          <p className="font-medium">{t('accountBackupTitle')}</p>
          <p className="caption">{t('accountBackupDesc')}</p>
        </div>
        <Button icon={Download} onClick={() => onBackup()}>
          {t('accountBackupBtn')}
        </Button>
      </div>
    </div>
  )
}

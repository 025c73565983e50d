import { Phone } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import { userPath } from '@/core/paths'
import { cleanPhone, shortestPhone } from '@/core/phoneNumbers'
import type { SessionUser } from '@/core/records/user'
import { translate } from '@/core/text'
import type { SetToast } from '@/core/toastMessage'
import { errorMessage } from '@/core/userError'
import { db, updateDocument } from '@/platform/database'
import { Button } from '@/ui/Button'
import { Field } from '@/ui/Field'
import { GateCard } from '@/ui/GateCard'
import { LogoMark } from '@/ui/LogoMark'
import { TextInput } from '@/ui/TextInput'
import { useBusy } from '@/ui/useBusy'
import { useText } from '@/ui/useText'

interface Props {
  user: Pick<SessionUser, 'uid' | 'name'>
  setAiToast: SetToast
  onDone: () => void
  onLogout: () => unknown
}

/** Asks for a number at which support can call. `onDone` follows a saved number as well as a skipped question. */
export function EkranNumeruTelefonu({ user, setAiToast, onDone, onLogout }: Props) {
  const { t } = useText('sek.EkranNumeruTelefonu')
  const [typed, setTyped] = useState('')
  const [busy, run] = useBusy()

  function handleSavePhone(event: FormEvent) {
    event.preventDefault()
    void run(async () => (await savePhone(user.uid, cleanPhone(typed), setAiToast)) && onDone())
  }

  return (
    <GateCard
      mark={<LogoMark size={48} />}
      title={`${t('witajW')} KELVO`}
      text={`${t('twojProfilJestGotowy')} ${user.name.split(' ')[0] || t('agencie')}. ${t('jesliChceszZostawNumerTelefonu')}`}
      below={
        <Button variant="ghost" onClick={onLogout}>
          {t('wyloguj')}
        </Button>
      }
    >
      <form className="grid gap-3" onSubmit={handleSavePhone}>
        <Field label={t('numerTelefonu')}>
          <TextInput
            autoFocus
            type="tel"
            autoComplete="tel"
            size="touch"
            icon={Phone}
            value={typed}
            onChange={setTyped}
          />
        </Field>
        <Button block type="submit" size="touch" variant="primary" busy={busy}>
          {t('zapiszNumer')}
        </Button>
        <Button block size="touch" variant="ghost" onClick={onDone}>
          {t('pomineNaRazieChceZobaczycSystem')}
        </Button>
      </form>
    </GateCard>
  )
}

async function savePhone(uid: string, phone: string, setAiToast: SetToast): Promise<boolean> {
  if (phone.length < shortestPhone) {
    setAiToast({ type: 'error', message: translate('app.toastPhoneInvalid') })
    return false
  }
  try {
    await updateDocument(db, userPath(uid), { phone })
    setAiToast({ type: 'success', message: translate('app.toastWelcome') })
    return true
  } catch (error) {
    setAiToast({ type: 'error', message: translate('sek.App.bladZapisuZ', { blad: errorMessage(error) }) })
    return false
  }
}

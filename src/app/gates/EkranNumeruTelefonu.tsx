import { Phone } from 'lucide-react'
import { type FormEvent, useState } from 'react'
import type { SessionUser } from '@/core/records/user'
import { translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import { Button } from '@/ui/Button'
import { Field } from '@/ui/Field'
import { GateCard } from '@/ui/GateCard'
import { LogoMark } from '@/ui/LogoMark'
import { TextInput } from '@/ui/TextInput'
import { useBusy } from '@/ui/useBusy'
import { useText } from '@/ui/useText'
import { handleUpdateProfilePhone } from '../handlers/profileHandlers'

interface Props {
  user: Pick<SessionUser, 'uid' | 'orgId' | 'name'>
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
    void run(async () => {
      const report = await handleUpdateProfilePhone({ user }, typed)
      const isSaved = report.type === 'success'
      setAiToast(isSaved ? { type: 'success', message: translate('app.toastWelcome') } : report)
      if (isSaved) onDone()
    })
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

import { LogOut, MonitorSmartphone } from 'lucide-react'
import { useState } from 'react'
import type { RequestConfirm } from '@/ui/confirmRequest'
import type { SetToast } from '@/ui/toastMessage'
import { errorMessage } from '@/core/texts/userError'
import { callFunction, explainOffline } from '@/platform/callFunction'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { useText } from '@/ui/useText'

interface Props {
  setAiToast: SetToast
  requestConfirm: RequestConfirm
}

async function endAllSessions(): Promise<void> {
  const { ok, status, answer } = await callFunction('wylogujWszedzie')
  if (!ok) throw new Error(answer.error || String(status))
}

export function SessionsPanel({ setAiToast, requestConfirm }: Props) {
  const { t } = useText('sesje')
  const [isBusy, setIsBusy] = useState(false)

  // After a success the button stays busy: this page is signed out by the listener of the own profile.
  async function signOutEverywhere() {
    setIsBusy(true)
    try {
      await endAllSessions()
      setAiToast({ type: 'success', message: t('wyslano') })
    } catch (error) {
      setAiToast({ type: 'error', message: t('blad', { msg: errorMessage(explainOffline(error)) }) })
      setIsBusy(false)
    }
  }

  return (
    <Card icon={MonitorSmartphone} title={t('tytul')} text={t('podtytul')}>
      <p className="mb-3 text-sm text-soft">{t('opis')}</p>
      <Button icon={LogOut} busy={isBusy} onClick={() => requestConfirm(t('potwierdz'), signOutEverywhere, 'danger')}>
        {t('przycisk')}
      </Button>
    </Card>
  )
}

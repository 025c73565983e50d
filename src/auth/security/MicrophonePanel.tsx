import { Mic } from 'lucide-react'
import { useEffect, useState } from 'react'
import type { RequestConfirm } from '@/ui/confirmRequest'
import type { SetToast } from '@/ui/toastMessage'
import { hasMicPermission, openNativeAppSettings, requestMicPermission } from '@/platform/devicePermissions'
import { Banner } from '@/ui/Banner'
import { Button } from '@/ui/Button'
import { Card } from '@/ui/Card'
import { useText } from '@/ui/useText'

interface Props {
  setAiToast: SetToast
  requestConfirm: RequestConfirm
}

export function MicrophonePanel({ setAiToast, requestConfirm }: Props) {
  const { t } = useText('sek.SettingsView')
  const [isAllowed, setIsAllowed] = useState<boolean | null>(null)

  useEffect(() => void hasMicPermission().then(setIsAllowed), [])

  async function ask() {
    const isGranted = await requestMicPermission()
    setIsAllowed(isGranted)
    if (isGranted) setAiToast({ type: 'success', message: t('mikrofonWlaczonyDyktowanieINotatkiGlosow') })
    else requestConfirm(`${t('telefonNiePytaOMikrofon')}\n\n${t('otworzycUstawieniaMikrofon')}`, openNativeAppSettings)
  }

  return (
    <Card icon={Mic} title={t('mikrofon')} text={t('dyktowanieNotatekINagrywaniePoRozmowie')}>
      {isAllowed === null ? (
        <p className="text-sm text-muted">{t('sprawdzam')}</p>
      ) : (
        <>
          <Banner
            tone={isAllowed ? 'success' : 'danger'}
            title={isAllowed ? t('mikrofonWlaczony') : t('mikrofonZablokowany')}
          >
            {isAllowed ? t('dyktowanieNotatekDyktafonPoRozmowieI') : t('bezZgodyNaMikrofonNieZadziala')}
          </Banner>
          <div className="mt-3 flex flex-wrap gap-2">
            {!isAllowed && (
              <Button variant="primary" onClick={ask}>
                {t('wlaczMikrofon')}
              </Button>
            )}
            <Button onClick={openNativeAppSettings}>{t('ustawieniaAplikacjiWTelefonie')}</Button>
            <Button variant="ghost" onClick={() => hasMicPermission().then(setIsAllowed)}>
              {t('sprawdzPonownie')}
            </Button>
          </div>
        </>
      )}
    </Card>
  )
}

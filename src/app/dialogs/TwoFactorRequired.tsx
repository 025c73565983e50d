import { ShieldCheck } from 'lucide-react'
import { TwoFactorIntro } from '@/auth/twoFactor/TwoFactorIntro'
import { Button } from '@/ui/Button'
import { useText } from '@/ui/useText'
import { NoticeWindow } from './NoticeWindow'

interface Props {
  onOpenSettings: () => void
  onLogout: () => unknown
}

/** The office demands a second factor that this person has not set up yet. */
export function TwoFactorRequired({ onOpenSettings, onLogout }: Props) {
  const { t } = useText('sek.App')
  return (
    <NoticeWindow
      icon={ShieldCheck}
      tone="accent"
      title={t('wymaganaWeryfikacjaDwuetapowa')}
      text={t('administratorTwojejOrganizacjiWymagaWlac')}
      buttons={
        <>
          <Button size="lg" variant="primary" onClick={onOpenSettings}>
            {t('przejdzDoUstawien')}
          </Button>
          <Button size="lg" variant="ghost" onClick={onLogout}>
            {t('wylogujSie')}
          </Button>
        </>
      }
    >
      <TwoFactorIntro kompakt />
    </NoticeWindow>
  )
}

import { hasIdentityProvider } from '@/core/settings'
import { nativePlatform } from '@/platform/device'
import { Button } from '@/ui/Button'
import { useText } from '@/ui/useText'

export function ProviderButton({ disabled, onClick }: { disabled: boolean; onClick: () => void }) {
  const { t } = useText('sek.LoginScreen')
  if (!hasIdentityProvider) return null
  if (nativePlatform() === 'ios') return <p className="caption">{t('kontoZalozonePrzezGoogleKliknijZapomnial')}</p>

  return (
    <>
      <p className="caption flex items-center gap-3 before:flex-1 before:border-t after:flex-1 after:border-t">
        {t('lub')}
      </p>
      <Button size="touch" block disabled={disabled} onClick={onClick}>
        <GoogleMark />
        {t('zalogujSiePrzezGoogle')}
      </Button>
    </>
  )
}

function GoogleMark() {
  return (
    <svg width="18" height="18" viewBox="0 0 48 48" aria-hidden>
      <path
        fill="#4285f4"
        d="M45 24.5c0-1.6-.1-2.7-.4-4H24v7.3h12c-.2 2-1.6 4.9-4.5 6.9l6.6 5.1c4.2-3.8 6.9-9.5 6.9-15.3z"
      />
      <path
        fill="#34a853"
        d="M24 46c6 0 11-2 14.6-5.3l-6.9-5.4c-1.9 1.3-4.3 2.2-7.7 2.2-5.9 0-10.9-3.9-12.7-9.2l-7.1 5.5C7.8 41 15.3 46 24 46z"
      />
      <path
        fill="#fbbc05"
        d="M11.3 28.3c-.5-1.4-.7-2.8-.7-4.3s.3-2.9.7-4.3l-7.1-5.5C2.8 17.1 2 20.5 2 24s.8 6.9 2.2 9.8z"
      />
      <path
        fill="#ea4335"
        d="M24 10.5c4.2 0 7 1.8 8.6 3.3l6.3-6.1C35 4.1 30 2 24 2 15.3 2 7.8 7 4.2 14.2l7.1 5.5C13.1 14.4 18.1 10.5 24 10.5z"
      />
    </svg>
  )
}

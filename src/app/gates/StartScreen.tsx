import { agencyLogoUrl, LOGO_URL } from '@/core/settings'
import { useText } from '@/ui/useText'

/** Takes over from the splash of `index.html`, whose styles it wears. */
export function StartScreen({ isOffline }: { isOffline?: boolean }) {
  const { t } = useText('sek.App')
  return (
    <div className="splash">
      <div className="splash-ring">
        <img src={agencyLogoUrl || LOGO_URL} alt="" />
      </div>
      <h1>KELVO CRM</h1>
      <p className="splash-caption">{t('systemZarzadzaniaKlientami')}</p>
      <div className="splash-bar" />
      <div role="status">{isOffline ? t('czekamNaPolaczenie') : t('inicjalizacjaSystemu')}</div>
    </div>
  )
}

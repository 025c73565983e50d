import { privacyUrl, registrationUrl, termsUrl } from '@/core/settings'
import { useText } from '@/ui/useText'

const newWindow = { target: '_blank', rel: 'noopener noreferrer', className: 'hover:underline' }

/** Whoever came through somebody's recommendation takes its code along to the registration. */
function registrationLink(): string {
  const link = new URL(registrationUrl)
  const refCode = new URLSearchParams(location.search).get('ref')
  if (refCode) link.searchParams.set('ref', refCode)
  return link.href
}

export function LegalLinks() {
  const { t } = useText()
  if (!termsUrl && !privacyUrl && !registrationUrl) return null

  return (
    <footer className="caption flex flex-wrap justify-between gap-x-2 border-t pt-4 leading-6 max-md:leading-9">
      {termsUrl && (
        <a href={termsUrl} {...newWindow}>
          {t('auth.terms')}
        </a>
      )}
      {privacyUrl && (
        <a href={privacyUrl} {...newWindow}>
          {t('auth.privacy')}
        </a>
      )}
      {registrationUrl && (
        <a href={registrationLink()} className="link">
          {t('sek.LoginScreen.zalozKontoB2b')}
        </a>
      )}
    </footer>
  )
}

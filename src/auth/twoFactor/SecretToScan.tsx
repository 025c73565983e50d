/*
 * Presents a TOTP secret in the forms an authenticator app can take. One otpauth URI feeds both
 * the QR code and the link button, so both routes carry the same account and parameters. The
 * button is there only when isOnPhone() holds, since a phone cannot scan its own screen. The bare
 * key waits behind a toggle for apps or devices where neither route works.
 */
import { Smartphone } from 'lucide-react'
import { useState } from 'react'
import type { TotpSecret } from '@/platform/accounts'
import { isMobileUserAgent, isNativeApp } from '@/platform/device'
import { CopyButton } from '@/ui/CopyButton'
import { LinkButton } from '@/ui/LinkButton'
import { Spinner } from '@/ui/Spinner'
import { useText } from '@/ui/useText'
import { buildOtpauthUri, groupTotpSecret } from '../authCodes'
import { QrImage } from './QrImage'

export function isOnPhone(): boolean {
  return isNativeApp() || isMobileUserAgent()
}

/** The three ways of the secret into the authenticator app: by camera, by link, by clipboard. */
export function SecretToScan({ secret, email }: { secret: TotpSecret; email: string }) {
  const { t } = useText('twoFactor')
  // Starts folded, so the key is not readable on the screen until it is asked for. It is displayed
  // in groups, but the copy button gets it as it stands.
  const [isKeyShown, setIsKeyShown] = useState(false)
  const keyUri = buildOtpauthUri({
    klucz: secret.secretKey,
    konto: email,
    algorytm: secret.hashingAlgorithm,
    cyfry: secret.codeLength,
    okres: secret.codeIntervalSeconds,
  })

  return (
    <div className="flex flex-col items-start gap-3 text-sm">
      <div>
        <h3 className="font-semibold">{t('qrTytul')}</h3>
        <p className="text-muted">{t('qrOpis')}</p>
      </div>
      <QrImage text={keyUri} size={240} alt={t('qrAlt')} fallback={<Spinner size={24} />} />
      {isOnPhone() && (
        <>
          <LinkButton href={keyUri} icon={Smartphone}>
            {t('otworzAplikacje')}
          </LinkButton>
          <p className="caption">{t('otworzAplikacjeOpis')}</p>
        </>
      )}
      <button
        type="button"
        aria-expanded={isKeyShown}
        onClick={() => setIsKeyShown(!isKeyShown)}
        className="link text-left touch:min-h-11"
      >
        {t(isKeyShown ? 'ukryjKlucz' : 'pokazKlucz')}
      </button>
      {isKeyShown && (
        <div className="flex flex-col items-start gap-2 rounded-md bg-fill p-3">
          <code className="text-base select-all">{groupTotpSecret(secret.secretKey)}</code>
          <CopyButton text={secret.secretKey}>{t('kopiujKlucz')}</CopyButton>
          <p className="caption">{t('kluczOpis')}</p>
        </div>
      )}
    </div>
  )
}

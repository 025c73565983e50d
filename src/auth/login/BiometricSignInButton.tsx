import { Fingerprint } from 'lucide-react'
import { useEffect, useState } from 'react'
import { Button } from '@/ui/Button'
import { useText } from '@/ui/useText'
import { biometricAppName, type Credentials, isNativeBiometricAvailable } from '../biometricPlugin'
import { hasStoredSignInCredentials, readCredentialsWithBiometrics } from '../credentialStore'

interface Props {
  disabled: boolean
  onRecognised: (credentials: Credentials) => void
}

async function canSignInBiometrically(): Promise<boolean> {
  return (await isNativeBiometricAvailable()) && hasStoredSignInCredentials()
}

/** Shows only in the phone shell, after a sign-in with a password on that phone. */
export function BiometricSignInButton({ disabled, onRecognised }: Props) {
  const { t } = useText('sek.LoginScreen')
  const [isOffered, setIsOffered] = useState(false)
  useEffect(() => void canSignInBiometrically().then(setIsOffered), [])
  if (!isOffered) return null

  async function ask() {
    const credentials = await readCredentialsWithBiometrics(biometricAppName, t('zalogujSieDoKonta'))
    if (credentials) onRecognised(credentials)
  }

  return (
    <Button size="touch" block icon={Fingerprint} disabled={disabled} onClick={ask}>
      {t('zalogujOdciskiemPalca')}
    </Button>
  )
}

// E-mail and password in the phone's own protected store, for signing in with a fingerprint.
import { translate } from '@/core/texts/text'
import { askBiometricPlugin, type Credentials, verifyBiometricIdentity } from './biometricPlugin'

/**
 * Writing and reading must use the same name; changing it puts entries already stored out of
 * reach.
 */
const server = 'pl.kelvo.crm'

async function storedCredentials(): Promise<Credentials | null> {
  // No answer from the plugin and an entry lacking either half both come out as null, so callers
  // never get half a pair.
  const { username, password } = (await askBiometricPlugin((plugin) => plugin.getCredentials({ server }))) ?? {}
  return username && password ? { username, password } : null
}

export async function hasStoredSignInCredentials(): Promise<boolean> {
  return (await storedCredentials()) !== null
}

export async function storeSignInCredentials(email: string, password: string): Promise<void> {
  await askBiometricPlugin((plugin) => plugin.setCredentials({ username: email, password, server }))
}

export async function readCredentialsWithBiometrics(
  title = translate('sek.biometricAuth.logowanieBiometryczne'),
  reason = translate('sek.biometricAuth.zalogujSie'),
): Promise<Credentials | null> {
  // The store is read only after the person is recognised. Null means either a refusal or nothing
  // stored, and callers cannot tell which.
  return (await verifyBiometricIdentity(title, reason)) ? storedCredentials() : null
}

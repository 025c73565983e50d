// A fingerprint or a face in place of the lock's PIN. No server takes part: the device's yes is the whole proof.
import { section } from '@/core/texts/text'
import { UserError } from '@/core/texts/userError'
import { base64ToBytes, bytesToBase64 } from '@/platform/base64'
import { isNativeApp } from '@/platform/device'
import { readStored, removeStored, writeStored } from '@/platform/deviceStore'
import { biometricAppName, isNativeBiometricAvailable, verifyBiometricIdentity } from './biometricPlugin'

export interface NamedUser {
  email?: string | null
  displayName?: string | null
}

/** Holds "native" in the phone shell, and in a browser the id of the credential made at enrolment. */
const markerKey = 'kelvo_biometric_cred'
/**
 * In milliseconds, so one minute, for enrolling and for unlocking in a browser.
 */
const timeout = 60_000
/**
 * COSE numbers of the signature algorithms. Their order counts: the browser takes the list as
 * running from most to least preferred.
 */
const algorithms = { es256: -7, rs256: -257 }

const text = section('sek.useAutoLock')
const randomBytes = (count: number) => crypto.getRandomValues(new Uint8Array(count))
/**
 * Uses typeof because naming a global that does not exist would throw.
 */
const hasPublicKeyCredentials = () => typeof PublicKeyCredential !== 'undefined'
const hasCredentialContainer = () => Boolean(globalThis.navigator?.credentials)

/**
 * The shell counts as supported without its sensor being asked; enrolment does that, and throws if
 * there is none.
 */
export function isBiometricSupported(): boolean {
  return isNativeApp() || (hasPublicKeyCredentials() && hasCredentialContainer())
}

export function isBiometricEnrolled(): boolean {
  return Boolean(readStored(markerKey))
}

/**
 * Removes only the marker on this device. Without it verifyBiometricUnlock answers false before
 * showing any prompt.
 */
export function clearBiometricEnrollment(): void {
  removeStored(markerKey)
}

/**
 * Never resolves to false: every failure is thrown, including a rejection by the browser's prompt.
 * The marker is written last, so a failed enrolment leaves an earlier one as it was.
 */
export async function enrollBiometric(user: NamedUser | null): Promise<true> {
  const marker = isNativeApp() ? await enrollInShell() : await enrollInBrowser(user)
  if (!marker) throw new UserError(text('brakOdpowiedziCzujnika'))
  writeStored(markerKey, marker)
  return true
}

/**
 * Throws when there is no usable sensor, but gives null when the person is not recognised, which
 * enrollBiometric turns into its own error.
 */
async function enrollInShell(): Promise<string | null> {
  if (!(await isNativeBiometricAvailable())) throw new UserError(text('czytnikNiedostepny'))
  return (await verifyBiometricIdentity(biometricAppName, text('wlaczBiometrie'))) ? 'native' : null
}

async function enrollInBrowser(user: NamedUser | null): Promise<string | null> {
  const credential = (await navigator.credentials.create({
    publicKey: {
      challenge: randomBytes(32),
      rp: { name: biometricAppName },
      user: {
        id: randomBytes(16),
        name: user?.email || 'agent',
        displayName: user?.displayName || user?.email || 'Agent',
      },
      pubKeyCredParams: Object.values(algorithms).map((alg) => ({ type: 'public-key', alg })),
      authenticatorSelection: { authenticatorAttachment: 'platform', userVerification: 'required' },
      timeout,
    },
  })) as PublicKeyCredential | null
  // The raw id is bytes, while the store holds text; requestAssertion decodes the same base64 to
  // name this credential again.
  return credential && bytesToBase64(new Uint8Array(credential.rawId))
}

/**
 * Gives false where enrolment throws: a missing marker, a declined prompt and a timeout all read
 * as not recognised. In the shell only the presence of the marker matters, not its content.
 */
export async function verifyBiometricUnlock(): Promise<boolean> {
  const marker = readStored(markerKey)
  if (!marker) return false
  if (isNativeApp()) return verifyBiometricIdentity(biometricAppName, text('odblokujAplikacje'))
  return requestAssertion(marker).then(Boolean, () => false)
}

/**
 * Allows just the enrolled credential, so another passkey on the device cannot answer. An id that
 * cannot be decoded rejects here and becomes false in the caller.
 */
async function requestAssertion(credentialId: string): Promise<Credential | null> {
  return navigator.credentials.get({
    publicKey: {
      challenge: randomBytes(32),
      allowCredentials: [{ type: 'public-key', id: base64ToBytes(credentialId) }],
      userVerification: 'required',
      timeout,
    },
  })
}

/** Tells the support why a device is offered no biometrics. */
export function biometricDiagnostics(): string {
  if (typeof window === 'undefined') return 'no-window'
  return [
    `native=${isNativeApp()}`,
    `secure=${Boolean(window.isSecureContext)}`,
    `PKC=${hasPublicKeyCredentials()}`,
    `creds=${hasCredentialContainer()}`,
    `host=${location.hostname}`,
  ].join(' | ')
}

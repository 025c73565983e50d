// The fingerprint and face sensors of the phone shell. In a browser every call says no.
import { translate } from '@/core/texts/text'
import { askPlugin, shellPlugin } from '@/platform/native/shell'

export interface Credentials {
  username: string
  password: string
}

interface BiometricPlugin {
  isAvailable(): Promise<{ isAvailable: boolean }>
  /** Rejects when the person is not recognised or declines. */
  verifyIdentity(prompt: { title: string; reason: string; maxAttempts: number }): Promise<void>
  getCredentials(entry: { server: string }): Promise<Partial<Credentials>>
  setCredentials(entry: Credentials & { server: string }): Promise<void>
}

/** The heading of the system's prompt, and the name under which a browser keeps its credential. */
export const biometricAppName = 'KELVO CRM'

export function askBiometricPlugin<Answer>(ask: (plugin: BiometricPlugin) => Promise<Answer>) {
  return askPlugin(shellPlugin<BiometricPlugin>('Biometric'), ask)
}

export async function isNativeBiometricAvailable(): Promise<boolean> {
  const sensor = await askBiometricPlugin((plugin) => plugin.isAvailable())
  return Boolean(sensor?.isAvailable)
}

export async function verifyBiometricIdentity(
  title = translate('sek.biometricAuth.odblokowanieBiometryczne'),
  reason = translate('sek.biometricAuth.odblokujKelvoCrm'),
): Promise<boolean> {
  const isRecognised = await askBiometricPlugin(async (plugin) => {
    await plugin.verifyIdentity({ title, reason, maxAttempts: 3 })
    return true
  })
  return isRecognised ?? false
}

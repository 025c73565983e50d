/*
 * Registers DeleteAccountPanel directly as a settings panel, without a condition.
 */
import { DeleteAccountPanel } from '@/auth/security/DeleteAccountPanel'
import type { SettingsPanel } from '../../settingsPanel'

export default { order: 900, Panel: DeleteAccountPanel } satisfies SettingsPanel

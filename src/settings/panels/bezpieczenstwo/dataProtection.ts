/*
 * Registers DataProtectionPanel as a settings panel, with no condition of its own.
 */
import { DataProtectionPanel } from '@/auth/security/DataProtectionPanel'
import type { SettingsPanel } from '../../settingsPanel'

export default { order: 80, Panel: DataProtectionPanel } satisfies SettingsPanel

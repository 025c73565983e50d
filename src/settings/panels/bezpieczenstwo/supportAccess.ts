/*
 * Registers SupportAccessPanel as a settings panel, without any condition.
 */
import { SupportAccessPanel } from '@/auth/security/SupportAccessPanel'
import type { SettingsPanel } from '../../settingsPanel'

export default { order: 20, Panel: SupportAccessPanel } satisfies SettingsPanel

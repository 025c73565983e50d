/*
 * Registers SessionsPanel as a settings panel, with no condition attached.
 */
import { SessionsPanel } from '@/auth/security/SessionsPanel'
import type { SettingsPanel } from '../../settingsPanel'

export default { order: 60, Panel: SessionsPanel } satisfies SettingsPanel

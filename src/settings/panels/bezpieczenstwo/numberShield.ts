/*
 * Registers NumberShieldPanel as a settings panel, with no condition attached.
 */
import { NumberShieldPanel } from '../../numberShield/NumberShieldPanel'
import type { SettingsPanel } from '../../settingsPanel'

export default { order: 130, Panel: NumberShieldPanel } satisfies SettingsPanel

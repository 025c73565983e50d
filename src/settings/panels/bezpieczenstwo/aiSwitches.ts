/*
 * Registers the office's AI switches as a settings panel with runsOffice as its condition.
 */
import { OrgAiSwitches } from '@/auth/security/OrgAiSwitches'
import { runsOffice, type SettingsPanel } from '../../settingsPanel'

export default { order: 100, when: runsOffice, Panel: OrgAiSwitches } satisfies SettingsPanel

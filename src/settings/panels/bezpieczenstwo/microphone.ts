/*
 * Registers MicrophonePanel as a settings panel, on condition that isNativeApp holds.
 */
import { isNativeApp } from '@/platform/device'
import { MicrophonePanel } from '@/auth/security/MicrophonePanel'
import type { SettingsPanel } from '../../settingsPanel'

export default { order: 10, when: isNativeApp, Panel: MicrophonePanel } satisfies SettingsPanel

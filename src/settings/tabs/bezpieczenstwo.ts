import { ShieldCheck } from 'lucide-react'
import type { SettingsTab } from '../settingsPanel'

export default { order: 90, labelKey: 'settings.tabSecurity', icon: ShieldCheck } satisfies SettingsTab

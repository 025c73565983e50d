import { Plug } from 'lucide-react'
import type { SettingsTab } from '../settingsPanel'

export default { order: 50, labelKey: 'settings.tabApi', icon: Plug } satisfies SettingsTab

import { Wallet } from 'lucide-react'
import type { SettingsTab } from '../settingsPanel'

export default { order: 15, labelKey: 'settings.tabSalaries', icon: Wallet } satisfies SettingsTab

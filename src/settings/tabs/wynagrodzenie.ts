import { Wallet } from 'lucide-react'
import type { SettingsTab } from '../settingsPanel'

export default { order: 15, labelKey: 'settings.tabSalary', icon: Wallet } satisfies SettingsTab

import { MessageSquareText } from 'lucide-react'
import type { SettingsTab } from '../settingsPanel'

export default { order: 30, labelKey: 'settings.tabAutomations', icon: MessageSquareText } satisfies SettingsTab

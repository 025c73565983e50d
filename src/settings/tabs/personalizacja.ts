import { SlidersHorizontal } from 'lucide-react'
import type { SettingsTab } from '../settingsPanel'

export default { order: 10, labelKey: 'settings.tabPersonalization', icon: SlidersHorizontal } satisfies SettingsTab

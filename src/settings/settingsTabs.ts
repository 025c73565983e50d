// Tabs and their panels are found by folder: docs/settings.md.
import type { SettingsPanel, SettingsProps, SettingsTab } from './settingsPanel'

const tabFiles = import.meta.glob<SettingsTab>('./tabs/*.ts', { eager: true, import: 'default' })
const panelFiles = import.meta.glob<SettingsPanel>(['./panels/*/[a-z]*.{ts,tsx}', '!**/*.test.*'], {
  eager: true,
  import: 'default',
})

function inOrder<Entry extends { order: number }>(files: Record<string, Entry>, folder: string) {
  return Object.entries(files)
    .filter(([path]) => path.startsWith(folder))
    .map(([path, entry]) => ({ ...entry, id: path.slice(folder.length, path.lastIndexOf('.')) }))
    .toSorted((a, b) => a.order - b.order)
}

/** The tabs and panels that this person gets. */
export function settingsTabs(settings: SettingsProps) {
  const panelsOf = (tabId: string) =>
    inOrder(panelFiles, `./panels/${tabId}/`).filter(({ when }) => when?.(settings) ?? true)

  return inOrder(tabFiles, './tabs/')
    .map((tab) => ({ ...tab, panels: panelsOf(tab.id) }))
    .filter(({ panels }) => panels.length > 0)
}

// Tabs and their panels are found by folder: docs/settings.md.
import { memo } from 'react'
import type { GuestPiece } from '@/ui/guestPiece'
import type { SettingsPanel, SettingsProps, SettingsTab } from './settingsPanel'

const tabFiles = import.meta.glob<SettingsTab>('./tabs/*.ts', { eager: true, import: 'default' })
const panelFiles = import.meta.glob<SettingsPanel>(['./panels/*/[a-z]*.{ts,tsx}', '!**/*.test.*'], {
  eager: true,
  import: 'default',
})

const tabs = Object.entries(tabFiles)
  .map(([path, tab]) => ({ ...tab, id: path.slice('./tabs/'.length, -'.ts'.length) }))
  .toSorted((a, b) => a.order - b.order)

const panels = Object.entries(panelFiles).map(([path, panel]) => ({
  ...panel,
  path,
  // A guest's panel is new at every change of the root, which need not redraw these.
  Panel: memo(panel.Panel),
}))

/** The tabs that this person gets, with their panels and those of other subsystems. */
export function settingsTabs(settings: SettingsProps, guests: readonly GuestPiece[]) {
  return tabs
    .map((tab) => ({
      ...tab,
      panels: panels.filter(({ path, when }) => path.startsWith(`./panels/${tab.id}/`) && (when?.(settings) ?? true)),
      guests: guests.filter(({ place }) => place === tab.id),
    }))
    .filter((tab) => tab.panels.length + tab.guests.length > 0)
}

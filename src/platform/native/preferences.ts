// The phone's key-value store, which the home-screen widgets and the caller overlay read too.
import { askPlugin, shellPlugin } from './shell'

interface PreferencesPlugin {
  get(entry: { key: string }): Promise<{ value: string | null }>
  set(entry: { key: string; value: string }): Promise<void>
  remove(entry: { key: string }): Promise<void>
}

const preferences = () => shellPlugin<PreferencesPlugin>('Preferences')

export async function readPreference(key: string): Promise<string | null> {
  return (await askPlugin(preferences(), (plugin) => plugin.get({ key })))?.value ?? null
}

export function writePreference(key: string, value: string): Promise<void> {
  return askPlugin(preferences(), (plugin) => plugin.set({ key, value }))
}

export function removePreference(key: string): Promise<void> {
  return askPlugin(preferences(), (plugin) => plugin.remove({ key }))
}

// What the messenger keeps on this device for one person: his settings, and the marks he gave to conversations.
import { useState } from 'react'
import { toLowerTrimmed } from '@/core/contact/emails'
import { officeChannelId } from '@/core/records/messages'
import { readStoredJson, writeStored } from '@/platform/deviceStore'
import { toggled } from '@/ui/option'

export interface MessengerSettings {
  enterToSend: boolean
  showDesktopPreview: boolean
  compactMode: boolean
  isSoundOff: boolean
  /** Neither sound nor alerts of the page. */
  isMuted: boolean
  wallpaper: 'default' | 'soft' | 'dark'
}

const defaults: MessengerSettings = {
  enterToSend: true,
  showDesktopPreview: true,
  compactMode: false,
  isSoundOff: false,
  isMuted: false,
  wallpaper: 'default',
}

function settingsKey(email: string): string {
  return `messenger_settings_${email}`
}

export function readMessengerSettings(email: string): MessengerSettings {
  return { ...defaults, ...readStoredJson<Partial<MessengerSettings>>(settingsKey(email), {}) }
}

function useStoredList(key: string) {
  const [list, setList] = useState(() => readStoredJson<string[]>(key, []))
  /** Another tab may have changed the stored list. */
  function change(edit: (stored: string[]) => string[]) {
    const next = edit(readStoredJson<string[]>(key, list))
    setList(next)
    writeStored(key, JSON.stringify(next))
  }
  return [list, change] as const
}

export type DeviceChat = ReturnType<typeof useDeviceChat>

export function useDeviceChat(email: string) {
  const [settings, setSettings] = useState(() => readMessengerSettings(email))
  const [pinned, setPinned] = useStoredList(`messenger_pinned_${email}`)
  const [hidden, setHidden] = useStoredList(`messenger_hidden_users_${email}`)
  const [forcedUnread, setForcedUnread] = useStoredList(`messenger_force_unread_${email}`)

  const toggle = (shown: string[], change: ReturnType<typeof useStoredList>[1]) => (id: string) => {
    const key = toLowerTrimmed(id)
    if (!key || key === officeChannelId) return
    change((stored) => (stored.includes(key) === shown.includes(key) ? toggled(stored, key) : stored))
  }

  return {
    settings,
    changeSettings(changes: Partial<MessengerSettings>) {
      const next = { ...settings, ...changes }
      setSettings(next)
      writeStored(settingsKey(email), JSON.stringify(next))
    },
    pinned,
    togglePinned: toggle(pinned, setPinned),
    hidden,
    hide: (ids: readonly string[]) => setHidden((stored) => [...new Set([...stored, ...ids])]),
    unhide(id: string) {
      if (hidden.includes(id)) setHidden((stored) => stored.filter((one) => one !== id))
    },
    forcedUnread,
    toggleForceUnread: toggle(forcedUnread, setForcedUnread),
    clearForceUnread(id: string) {
      const key = toLowerTrimmed(id)
      if (forcedUnread.includes(key)) setForcedUnread((stored) => stored.filter((marked) => marked !== key))
    },
  }
}

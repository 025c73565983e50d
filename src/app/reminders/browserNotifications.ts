import { LOGO_URL } from '@/core/settings'
import { isMobileUserAgent, isNativeApp } from '@/platform/device'
import { hasHostApp } from '@/platform/hostChannel'

/** Browsers ask only after a press, and only until the person has decided. */
export function askToNotify(): void {
  if (globalThis.Notification?.permission === 'default') void Notification.requestPermission()
}

/** Whether reminders reach him while the page is hidden: the browsers of phones show none, whatever they say. */
export function remindsWhileHidden(): boolean {
  if (isNativeApp() || hasHostApp()) return true
  return globalThis.Notification?.permission === 'granted' && !isMobileUserAgent()
}

interface Notice {
  title: string
  body: string
  /** The same in every tab, so that two of them show it once. */
  tag: string
}

/** It stays until the person acts. False where the browser refuses: phones do, whatever they say of the permission. */
export function notify({ title, ...options }: Notice, onClick: () => void): boolean {
  if (globalThis.Notification?.permission !== 'granted') return false
  try {
    const notification = new Notification(title, { ...options, icon: LOGO_URL, requireInteraction: true })
    notification.addEventListener('click', () => {
      window.focus()
      notification.close()
      onClick()
    })
    return true
  } catch {
    console.warn('Blokada powiadomienia web.')
    return false
  }
}

import { LOGO_URL } from '@/core/settings'

/** Browsers ask only after a press, and only until the person has decided. */
export function askToNotify(): void {
  if (globalThis.Notification?.permission === 'default') void Notification.requestPermission()
}

/** It stays until the person acts. */
export function notify(title: string, body: string, onClick: () => void): void {
  if (globalThis.Notification?.permission !== 'granted') return
  try {
    const notification = new Notification(title, { body, icon: LOGO_URL, requireInteraction: true })
    notification.addEventListener('click', () => {
      window.focus()
      notification.close()
      onClick()
    })
  } catch {
    console.warn('Blokada powiadomienia web.')
  }
}

// The service worker at /push-worker.js: it turns a push message into a system notification while no page is in view.
// It runs apart from the page, without its settings and its text lookup.
import texts from '../../catalogues/pl/sek/pushWorker.json'

interface PushMessage {
  notification?: { title?: string; body?: string; icon?: string }
}

interface PushEvent {
  data: { json(): PushMessage | null } | null
  waitUntil(work: Promise<void>): void
}

declare const self: {
  registration: ServiceWorkerRegistration
  clients: { matchAll(options: object): Promise<{ visibilityState: string }[]> }
  addEventListener(type: 'push', listener: (event: PushEvent) => void): void
}

const DEFAULT_ICON = '/logo.svg'

function readMessage({ data }: PushEvent): PushMessage {
  try {
    return data?.json() ?? {}
  } catch {
    return {}
  }
}

async function showInBackground(message: PushMessage): Promise<void> {
  const pages = await self.clients.matchAll({ type: 'window', includeUncontrolled: true })
  if (pages.some((page) => page.visibilityState === 'visible')) return

  console.log('[push-worker.js] Odebrano powiadomienie w tle:', message)
  const { title, body, icon = DEFAULT_ICON } = message.notification ?? {}
  const options = { body, icon, badge: icon, vibrate: [200, 100, 200] }
  await self.registration.showNotification(title || texts.nowyAlertCrm, options)
}

self.addEventListener('push', (event) => event.waitUntil(showInBackground(readMessage(event))))

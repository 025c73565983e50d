import { askPlugin, shellPlugin } from './shell'

export interface NativeNotification {
  title?: string
  body?: string
  data?: Record<string, unknown>
}

interface PushEvents {
  registration: { value: string }
  pushNotificationReceived: NativeNotification
  pushNotificationActionPerformed: { notification: NativeNotification }
}

interface PushPlugin {
  requestPermissions(): Promise<{ receive: string }>
  register(): Promise<void>
  addListener<Name extends keyof PushEvents>(name: Name, listener: (event: PushEvents[Name]) => void): Promise<unknown>
}

/** Once per sign-in; the listeners stay for the life of the page. */
export function registerNativePush(
  onToken: (token: string) => void,
  onReceived: (notification: NativeNotification) => void,
  onTapped = onReceived,
): Promise<void> {
  return askPlugin(shellPlugin<PushPlugin>('PushNotifications'), async (push) => {
    if ((await push.requestPermissions()).receive !== 'granted') return
    // Listening comes first: a phone that knows its token hands it over while `register` still runs.
    await push.addListener('registration', ({ value }) => onToken(value))
    await push.addListener('pushNotificationReceived', onReceived)
    await push.addListener('pushNotificationActionPerformed', ({ notification }) => onTapped(notification))
    await push.register()
  })
}

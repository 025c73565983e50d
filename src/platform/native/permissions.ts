// What the permissions sheet asks for, beside the phone book and the caller overlay.
import { isNativeApp } from '../device'
import { speechPlugin } from './NativeSpeechRecognition'
import { askPlugin, shellPlugin } from './shell'

export async function requestNotifications(): Promise<void> {
  const notifications = shellPlugin<{ requestPermissions(): Promise<unknown> }>('LocalNotifications')
  await askPlugin(notifications, (plugin) => plugin.requestPermissions())
}

export async function requestMicrophone(): Promise<boolean> {
  if (!isNativeApp()) return true
  return (await askPlugin(speechPlugin(), (plugin) => plugin.requestPermissions()))?.speechRecognition === 'granted'
}

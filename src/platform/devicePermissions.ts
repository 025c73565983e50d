// Microphone and camera on the phone. A browser asks by itself when they are used, so there every answer is yes.
import { translate } from '@/core/texts/text'
import { isNativeApp } from './device'
import { askPlugin, shellPlugin } from './native/shell'
import { voiceRecorderPlugin } from './native/voiceRecorder'

interface AppSettingsPlugin {
  openAppSettings(): Promise<{ opened: boolean }>
  hasCameraPermission(): Promise<{ value: boolean }>
  requestCameraPermission(): Promise<{ value: boolean }>
}

const appSettings = () => shellPlugin<AppSettingsPlugin>('AppSettings')

export async function hasMicPermission(): Promise<boolean> {
  const answer = await askPlugin(voiceRecorderPlugin(), (plugin) => plugin.hasAudioRecordingPermission())
  return answer?.value ?? !isNativeApp()
}

export async function requestMicPermission(): Promise<boolean> {
  const answer = await askPlugin(voiceRecorderPlugin(), (plugin) => plugin.requestAudioRecordingPermission())
  return answer?.value ?? !isNativeApp()
}

/** A failed check counts as a grant: the scan goes on and the phone decides. */
export async function hasCameraAccess(): Promise<boolean> {
  return (await askPlugin(appSettings(), (plugin) => plugin.hasCameraPermission()))?.value ?? true
}

export async function requestCameraAccess(): Promise<boolean> {
  return (await askPlugin(appSettings(), (plugin) => plugin.requestCameraPermission()))?.value ?? true
}

export async function openNativeAppSettings(): Promise<boolean> {
  return (await askPlugin(appSettings(), (plugin) => plugin.openAppSettings()))?.opened ?? false
}

export async function showMicPermissionHelp(): Promise<void> {
  if (!isNativeApp()) alert(translate('notes.errorMicPermission'))
  else if (confirm(translate('notes.errorMicPermissionApp'))) await openNativeAppSettings()
}

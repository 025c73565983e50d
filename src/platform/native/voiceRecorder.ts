import { shellPlugin } from './shell'

interface VoiceRecorderPlugin {
  hasAudioRecordingPermission(): Promise<{ value: boolean }>
  requestAudioRecordingPermission(): Promise<{ value: boolean }>
  startRecording(): Promise<unknown>
  stopRecording(): Promise<{ value?: { recordDataBase64?: string; mimeType?: string } } | undefined>
}

export const voiceRecorderPlugin = () => shellPlugin<VoiceRecorderPlugin>('VoiceRecorder')

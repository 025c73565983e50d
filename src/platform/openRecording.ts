// Opens the microphone for a recording, through the phone's plugin or the browser's recorder.
import { blobToBase64 } from './base64'
import { isNativeApp } from './device'
import { hasMicPermission } from './devicePermissions'
import { voiceRecorderPlugin } from './native/voiceRecorder'
import { pause } from './pause'
import type { RecordedAudio } from './transcribe'

/** Ends the recording, releases the microphone and gives what was heard. */
export type CloseRecording = () => Promise<RecordedAudio>

export const NO_PERMISSION = 'no-permission'

const BROWSER_TYPES = ['audio/webm;codecs=opus', 'audio/webm', 'audio/mp4', 'audio/ogg']
// Right after its permission dialog a phone has not yet handed the microphone over.
const AFTER_GRANT_MS = 400
const SECOND_TRY_MS = 500

export function openRecording(): Promise<CloseRecording> {
  return isNativeApp() ? startNativeRecorder() : startBrowserRecorder()
}

async function startNativeRecorder(): Promise<CloseRecording> {
  const plugin = voiceRecorderPlugin()
  if (!plugin) throw new Error(NO_PERMISSION)

  if (await hasMicPermission()) {
    await plugin.startRecording()
  } else {
    if (!(await plugin.requestAudioRecordingPermission()).value) throw new Error(NO_PERMISSION)
    await pause(AFTER_GRANT_MS)
    await plugin.startRecording().catch(() => pause(SECOND_TRY_MS).then(() => plugin.startRecording()))
  }

  return async () => {
    const recorded = (await plugin.stopRecording())?.value
    return { base64: recorded?.recordDataBase64 ?? '', mime: recorded?.mimeType || 'audio/mp4' }
  }
}

async function startBrowserRecorder(): Promise<CloseRecording> {
  let stream: MediaStream | undefined
  const release = () => stream?.getTracks().forEach((track) => track.stop())
  try {
    stream = await navigator.mediaDevices.getUserMedia({ audio: true })
    const mimeType = BROWSER_TYPES.find((type) => MediaRecorder.isTypeSupported(type))
    const recorder = new MediaRecorder(stream, { mimeType })
    const chunks: Blob[] = []
    recorder.ondataavailable = ({ data }) => chunks.push(data)
    // The recorder also stops by itself, when a phone call takes the microphone.
    const stopped = new Promise((resolve) => (recorder.onstop = resolve))
    recorder.start()

    return async () => {
      const mime = (recorder.mimeType || mimeType || 'audio/webm').split(';')[0]
      if (recorder.state !== 'inactive') recorder.stop()
      release()
      await stopped
      return { base64: await blobToBase64(new Blob(chunks)), mime }
    }
  } catch (cause) {
    release()
    throw new Error(NO_PERMISSION, { cause })
  }
}

/*
 * Turns a recording into text by sending it as a form to the speech service set in the settings.
 * Without a key `transcribe` is `notConfigured`; an answer without a text gives an empty string.
 */
import type { Settings } from '../settings'
import { askOutside, bearer, notConfigured } from './askOutside'
import type { SpeechToText } from './contract'

/** The service tells the format by the file's ending. */
const endings: Record<string, string> = { mpeg: 'mp3', aac: 'm4a', 'x-m4a': 'm4a', 'x-wav': 'wav' }

export function speechToText({ SPEECH_URL, SPEECH_KEY, SPEECH_MODEL }: Settings): SpeechToText {
  if (!SPEECH_KEY) return { transcribe: notConfigured }
  return {
    async transcribe(audio, mime, language) {
      // Takes what stands between the slash and any parameters: 'audio/x-m4a' gives 'x-m4a' and
      // the ending m4a, while 'audio/webm;codecs=opus' gives 'webm', which is not in the table and
      // is used as it is.
      const format = mime.split(/[/;]/)[1]
      const body = new FormData()
      body.set('file', new Blob([new Uint8Array(audio)], { type: mime }), `recording.${endings[format] ?? format}`)
      body.set('model', SPEECH_MODEL)
      body.set('language', language)
      const request = { headers: bearer(SPEECH_KEY), body, signal: AbortSignal.timeout(170_000) }
      return (await askOutside<{ text?: string }>('speech', SPEECH_URL, request))?.text ?? ''
    },
  }
}

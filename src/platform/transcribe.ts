import { intlLocale } from '@/core/texts/text'
import { callFunction, type CallResult } from './callFunction'

export { bytesToBase64 } from './base64'

export interface RecordedAudio {
  base64: string
  /** Without parameters, such as "audio/webm". */
  mime: string
}

export type TranscriptionReply = CallResult<{ text: string; details: string }>

/** One try. Whether to repeat it is the caller's decision. */
export function postTranscription(
  { base64, mime }: RecordedAudio,
  lang = intlLocale(),
  signal?: AbortSignal,
): Promise<TranscriptionReply> {
  return callFunction('transcribeKelvoAudio', base64, {
    query: { mime, lang: lang.slice(0, 2) },
    headers: { 'Content-Type': 'text/plain; charset=utf-8' },
    signal,
  })
}

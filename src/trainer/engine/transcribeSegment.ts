import { translate } from '@/core/texts/text'
import { bytesToBase64, postTranscription } from '@/platform/transcribe'
import { NOT_CONFIGURED, SWITCHED_OFF } from '@/platform/aiRefusal'
import { limitedSignal } from '@/platform/limitedSignal'
import { pause } from '@/platform/pause'

/** With `staly` set, no further try would help: it is switched off, or there is no such service. */
export class BladPrzepisywania extends Error {
  override name = 'BladPrzepisywania'

  constructor(
    message: string,
    readonly staly = false,
  ) {
    super(message)
  }
}

/** What recognisers make up where next to nothing was said. One of them spoils the whole text. */
const filtryHalucynacji: readonly RegExp[] = [
  /napisy (wykonane|stworzone|przygotowane)/i,
  /dzi[eę]kuj[eę] za (uwag[eę]|obejrzenie)/i,
  /subskrybuj/i,
  /amara\.org/i,
  /^\s*[.…-]*\s*$/,
]

const patienceMs = 45_000
const pauseMs = 1500
const mostTries = 3

/** What was said in a WAV file; empty when nothing of use was. */
export async function przepiszFragment(
  wav: Uint8Array,
  language = 'pl',
  signal?: AbortSignal,
  attempt = 0,
): Promise<string> {
  try {
    return await transcribe(wav, language, limitedSignal(patienceMs, signal))
  } catch (error) {
    const isFinal = error instanceof BladPrzepisywania && error.staly
    if (isFinal || signal?.aborted || attempt + 1 >= mostTries) throw error
  }
  await pause(pauseMs * (attempt + 1))
  return przepiszFragment(wav, language, signal, attempt + 1)
}

async function transcribe(wav: Uint8Array, language: string, signal: AbortSignal): Promise<string> {
  const audio = { base64: bytesToBase64(wav), mime: 'audio/wav' }
  const { ok, status, answer } = await postTranscription(audio, language, signal)
  if (status === SWITCHED_OFF || status === NOT_CONFIGURED)
    throw new BladPrzepisywania(answer.error || translate('trenerAI.noTranscriptionAccess'), true)
  if (!ok) throw new BladPrzepisywania(answer.details || answer.error || `Błąd serwera ${status}`)
  const text = String(answer.text ?? '').trim()
  return filtryHalucynacji.some((filter) => filter.test(text)) ? '' : text
}

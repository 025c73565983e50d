// Brings the sound of a shared tab and of the microphone to a `Conversation`, and lets go of both at its end.
import { isMobileUserAgent } from '@/platform/device'
import collectorUrl from './collector.ts?worker&url'
import { Conversation, type ConversationEvents } from './conversation'
import type { MetrykiSpotkania } from './meetingMetrics'
import type { Rozmowca } from './transcript'
import { przepiszFragment } from './transcribeSegment'

export interface SluchaczSpotkania {
  /** Ends it, and gives the whole transcript: lines that begin with "Agent:" or "Klient:". */
  zakoncz(): Promise<string>
  transkrypcja(): string
  liczby(): MetrykiSpotkania
  /** Ends it at once. What is still being written out is dropped. */
  porzuc(): void
}

interface Options extends ConversationEvents {
  /** The language that is spoken, such as "pl". */
  jezyk?: string
  /** The sharing was ended outside of this page. */
  onKoniecUdostepniania?(): void
  /** While the browser is still asking, nothing can be ended yet: what it grants afterwards is given back at once. */
  signal: AbortSignal
}

/** Why a meeting could not be listened to. */
export type KodBledu = 'BRAK_DZWIEKU' | 'BRAK_MIKROFONU'

export class BladSluchacza extends Error {
  override name = 'BladSluchacza'

  constructor(readonly kod: KodBledu) {
    super(kod)
  }
}

export type MozliwoscSluchania = { ok: true } | { ok: false; powod: 'brak' | 'telefon' | 'przegladarka' }

export function sprawdzSluchanieSpotkan(): MozliwoscSluchania {
  const { mediaDevices, userAgent, maxTouchPoints } = navigator
  if (!mediaDevices || !('getDisplayMedia' in mediaDevices)) return { ok: false, powod: 'brak' }
  const isPhone = isMobileUserAgent(userAgent) || /Mobile/i.test(userAgent)
  if (isPhone || (/Macintosh/i.test(userAgent) && maxTouchPoints > 1)) return { ok: false, powod: 'telefon' }
  const isSupported = /Chrome\/|Edg\//.test(userAgent) && !/OPR\/|Firefox\//.test(userAgent)
  return isSupported ? { ok: true } : { ok: false, powod: 'przegladarka' }
}

/** The picture only tells when the sharing ends. Whoever speaks there must not be filtered away as an echo. */
const tabRequest = {
  video: { frameRate: 1, width: { max: 640 }, height: { max: 360 } },
  audio: { echoCancellation: false, noiseSuppression: false, autoGainControl: false },
  selfBrowserSurface: 'exclude',
  surfaceSwitching: 'exclude',
  systemAudio: 'include',
  preferCurrentTab: false,
}
const microphoneRequest = { audio: { echoCancellation: true, noiseSuppression: true, autoGainControl: true } }

export async function uruchomSluchacza(options: Options): Promise<SluchaczSpotkania> {
  const { signal, jezyk } = options
  const captures: MediaStream[] = []
  let graph: AudioContext | undefined

  function letGo() {
    for (const capture of captures) for (const track of capture.getTracks()) track.stop()
    graph?.close().catch(() => {})
  }
  async function granted(asking: Promise<MediaStream>) {
    const capture = await asking
    captures.push(capture)
    signal.throwIfAborted()
    return capture
  }

  try {
    const tab = await granted(navigator.mediaDevices.getDisplayMedia(tabRequest))
    if (tab.getAudioTracks().length === 0) throw new BladSluchacza('BRAK_DZWIEKU')
    const microphone = await granted(navigator.mediaDevices.getUserMedia(microphoneRequest).catch(refuseMicrophone))

    graph = new AudioContext()
    await graph.audioWorklet.addModule(collectorUrl)
    signal.throwIfAborted()

    const conversation = new Conversation({
      ...options,
      transcribe: (wav, limit) => przepiszFragment(wav, jezyk, limit),
    })
    const began = performance.now()
    const now = () => performance.now() - began
    // Unheard, but without a way to the output the collectors would stand still.
    const sink = new GainNode(graph, { gain: 0 })
    sink.connect(graph.destination)
    const { sampleRate } = graph
    const listen = (who: Rozmowca, capture: MediaStream) =>
      collect(graph!, capture, sink, (block) => conversation.hear(who, block, sampleRate, now()))
    listen('klient', new MediaStream(tab.getAudioTracks()))
    listen('agent', microphone)

    for (const track of [tab.getAudioTracks()[0], tab.getVideoTracks()[0]])
      track?.addEventListener('ended', () => conversation.isOver || options.onKoniecUdostepniania?.())

    return {
      zakoncz() {
        const transcript = conversation.finish(now())
        letGo()
        return transcript
      },
      transkrypcja: () => conversation.transcript(),
      liczby: () => conversation.metrics(now()),
      porzuc() {
        conversation.drop()
        letGo()
      },
    }
  } catch (error) {
    letGo()
    throw error
  }
}

function refuseMicrophone(error: unknown): never {
  console.warn('[TrenerAI] mikrofon:', error)
  throw new BladSluchacza('BRAK_MIKROFONU')
}

function collect(graph: AudioContext, capture: MediaStream, sink: AudioNode, onBlock: (block: Float32Array) => void) {
  const collector = new AudioWorkletNode(graph, 'kelvo-zbieracz')
  collector.port.onmessage = ({ data }: MessageEvent<Float32Array>) => onBlock(data)
  graph.createMediaStreamSource(capture).connect(collector).connect(sink)
}

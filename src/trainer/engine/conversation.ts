// A meeting as it is heard on two channels: the client's voice from the shared tab, the agent's from his microphone.
import { type Wahania, utworzWykrywaczWahan } from './hesitation'
import { type MetrykiSpotkania, policzMetryki } from './meetingMetrics'
import { type FragmentMowy, utworzCietnik } from './segmenter'
import { doPcm16, energiaRamki, przeprobkujDo16k, ramkaMs } from './sound'
import { bezEcha, type Rozmowca, type WpisRozmowy, zlozTranskrypcje } from './transcript'
import { zakodujWav } from './wav'

export interface StanSluchacza {
  /** Segments that are being written out. */
  wTrakcie: number
  /** How much speech has been sent, on both channels. */
  mowaSekund: number
}

/** From 0 to 1. */
export type PoziomyKanalow = Record<Rozmowca, number>

export interface ConversationEvents {
  onWpis?(entry: WpisRozmowy): void
  onPoziom?(levels: PoziomyKanalow): void
  onStan?(state: StanSluchacza): void
  /** A segment could not be written out. Its text is lost; the meeting goes on. */
  onBlad?(error: unknown): void
}

interface Options extends ConversationEvents {
  transcribe(wav: Uint8Array, signal: AbortSignal): Promise<string>
}

const levelEveryMs = 100
const levelFade = 0.85
const levelGain = 8
/** What has not been written out by then is given up, so that no hanging request holds a finished meeting. */
const finishWithinMs = 60_000

export class Conversation {
  private readonly entries: WpisRozmowy[] = []
  private readonly segmenters = { klient: utworzCietnik(), agent: utworzCietnik() }
  private readonly hesitations = utworzWykrywaczWahan()
  private readonly loudness: PoziomyKanalow = { klient: 0, agent: 0 }
  private readonly underWay = new Set<Promise<void>>()
  private readonly patience = new AbortController()
  private levelsAt = 0
  private sentMs = 0
  private durationMs: number | null = null

  constructor(private readonly options: Options) {}

  get isOver(): boolean {
    return this.durationMs !== null
  }

  /** A block of 20 ms, with its time since the start. */
  hear(who: Rozmowca, block: Float32Array, rate: number, time: number): void {
    if (this.isOver) return
    const energy = energiaRamki(block)
    this.loudness[who] = Math.max(energy, this.loudness[who] * levelFade)
    const frame = przeprobkujDo16k(block, rate)
    if (who === 'agent') this.hesitations.dodajRamke(frame, time)
    const segment = this.segmenters[who].dodajRamke(doPcm16(frame), energy, time)
    if (segment) this.send(who, segment)
    if (who === 'klient' && time - this.levelsAt > levelEveryMs) this.reportLevels(time)
  }

  /** Gives the transcript once everything has been written out, or given up. */
  async finish(time: number): Promise<string> {
    if (this.isOver) return this.transcript()
    this.durationMs = time
    for (const who of ['klient', 'agent'] as const) {
      const segment = this.segmenters[who].dokoncz()
      if (segment) this.send(who, segment)
    }
    const limit = setTimeout(() => this.patience.abort(), finishWithinMs)
    await Promise.all(this.underWay)
    clearTimeout(limit)
    return this.transcript()
  }

  /** Nobody waits for its text any more. */
  drop(): void {
    this.durationMs ??= 0
    this.patience.abort()
  }

  transcript(): string {
    return zlozTranskrypcje(this.entries)
  }

  metrics(time: number): MetrykiSpotkania {
    const wahania: Wahania = this.hesitations.wynik()
    return policzMetryki({
      agent: this.segmenters.agent.wypowiedzi(),
      klient: this.segmenters.klient.wypowiedzi(),
      wpisy: bezEcha(this.entries),
      czasMs: this.durationMs ?? time,
      wahania,
    })
  }

  private reportLevels(time: number): void {
    this.levelsAt = time
    const level = (who: Rozmowca) => Math.min(1, this.loudness[who] * levelGain)
    this.options.onPoziom?.({ agent: level('agent'), klient: level('klient') })
  }

  private send(who: Rozmowca, segment: FragmentMowy): void {
    const lengthMs = segment.ramki.length * ramkaMs
    this.sentMs += lengthMs
    const sending = this.writeOut(who, segment, lengthMs).finally(() => {
      this.underWay.delete(sending)
      this.reportState()
    })
    this.underWay.add(sending)
    this.reportState()
  }

  private async writeOut(who: Rozmowca, { start, ramki, ostatniaMowa }: FragmentMowy, lengthMs: number) {
    try {
      const tekst = await this.options.transcribe(zakodujWav(ramki), this.patience.signal)
      if (!tekst) return
      const entry = { kto: who, start, koniec: ostatniaMowa ?? start + lengthMs, tekst }
      this.entries.push(entry)
      this.options.onWpis?.(entry)
    } catch (error) {
      this.options.onBlad?.(error)
    }
  }

  private reportState(): void {
    this.options.onStan?.({ wTrakcie: this.underWay.size, mowaSekund: Math.round(this.sentMs / 1000) })
  }
}

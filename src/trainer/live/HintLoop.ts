// While a talk runs, hands what was just said to the model, one request at a time.
import { limitedSignal } from '@/platform/limitedSignal'
import { isQuestion, repeatsReadAloud } from './hintText'

export interface HeardSoFar {
  /** Everything, with the phrase that is still being spoken. */
  text: string
  interim: string
  /** When the recogniser last gave something. */
  lastHeardAt: number
}

interface Options {
  isPitch: boolean
  heard(): HeardSoFar
  /** Gives the hint, or an empty text. */
  ask(fragment: string, earlier: string, given: readonly string[], signal: AbortSignal): Promise<string>
  onAsking(isAsking: boolean): void
  onHint(text: string): void
}

const salesEveryMs = 8000
const pitchEveryMs = 1000
const patienceMs = 20_000
const salesFragment = 25
const pitchFragment = 12
const pauseMs = 1000
const remarkEveryMs = 4000
const remarkFragment = 30
const longRemark = 150
const earlierLength = 5000
const givenKept = 8
const newestGiven = 3

export class HintLoop {
  private readonly timer: ReturnType<typeof setInterval>
  private given: string[] = []
  /** How much of the text has been handed over. */
  private consumed = 0
  private lastAskedAt = Date.now()
  private request: AbortController | null = null

  constructor(private readonly options: Options) {
    this.timer = setInterval(() => this.look(), options.isPitch ? pitchEveryMs : salesEveryMs)
  }

  /** An answer that is still on its way is not wanted any more. */
  stop(): void {
    clearInterval(this.timer)
    this.forget()
  }

  /** The screen was cleared: the talk goes on from an empty page. */
  forget(): void {
    this.request?.abort()
    this.request = null
    this.given = []
    this.consumed = 0
    this.options.onAsking(false)
  }

  private look(): void {
    if (this.request) return
    const { text } = this.options.heard()
    const fresh = text.slice(this.consumed).trim()
    if (!this.options.isPitch) {
      if (fresh.length > salesFragment) this.consume(text, fresh)
    } else if (fresh.length >= pitchFragment) {
      this.lookAtPresentation(text, fresh)
    }
  }

  private lookAtPresentation(text: string, fresh: string): void {
    const now = Date.now()
    const { interim, lastHeardAt } = this.options.heard()
    const hasPaused = now - lastHeardAt > pauseMs || !interim.trim()
    if (hasPaused && repeatsReadAloud(fresh, this.given.slice(0, newestGiven))) {
      this.consumed = text.length
      return
    }
    const isRemarkDue =
      now - this.lastAskedAt >= remarkEveryMs &&
      fresh.length > remarkFragment &&
      (hasPaused || fresh.length > longRemark)
    if (isQuestion(fresh) ? !hasPaused : !isRemarkDue) return
    this.consume(text, fresh, text.slice(Math.max(0, this.consumed - earlierLength), this.consumed).trim())
  }

  private consume(text: string, fresh: string, earlier = ''): void {
    this.consumed = text.length
    void this.ask(fresh, earlier)
  }

  private async ask(fragment: string, earlier: string): Promise<void> {
    const { ask, onAsking, onHint } = this.options
    const own = new AbortController()
    this.request = own
    this.lastAskedAt = Date.now()
    onAsking(true)
    try {
      const hint = await ask(fragment, earlier, this.given, limitedSignal(patienceMs, own.signal))
      if (own.signal.aborted || !hint) return
      this.given = [hint, ...this.given].slice(0, givenKept)
      onHint(hint)
    } catch (error) {
      // The next words may bring the next hint; the agent is in the middle of a talk.
      if (!own.signal.aborted) console.warn('[TrenerAI] podpowiedź:', error)
    } finally {
      if (this.request === own) {
        this.request = null
        onAsking(false)
      }
    }
  }
}

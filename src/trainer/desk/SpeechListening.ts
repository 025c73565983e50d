// Listens to a long talk. Recognisers end by themselves, or go quiet without a word, so they are woken again and again.
import { getSpeechLang } from '@/core/texts/text'
import { aktywneMikrofony, forceStop } from '@/platform/microphones'
import type { Recogniser, RecognitionEvent } from '@/platform/recogniserTypes'

export type ListeningFailure = 'trenerAI.micDenied' | 'trenerAI.micError'

interface Options {
  onHeard(): void
  /** It has ended. What was heard until then stays. */
  onFailure(reason: ListeningFailure): void
}

const refusals = ['not-allowed', 'service-not-allowed']
const harmless = ['no-speech', 'aborted']
const watchEveryMs = 3000
const quietMs = 6000
const wakeAfterMs = 400
const lastAttempt = 5

export class SpeechListening {
  /** Every recognised phrase, each followed by a blank. */
  final = ''
  /** The phrase that is being spoken. */
  interim = ''
  lastHeardAt = Date.now()
  private lastPhrase = ''
  private nextResult = 0
  /** How often the connection has broken since the last word, and whether it has just now. */
  private cuts = 0
  private isCutOff = false
  private isOver = false
  private readonly watchdog: ReturnType<typeof setInterval>

  constructor(
    private readonly recogniser: Recogniser,
    private readonly options: Options,
  ) {
    // An ordinary button elsewhere in the app does not end it.
    Object.assign(recogniser, { lang: getSpeechLang(), continuous: true, interimResults: true, __staly: true })
    recogniser.onresult = (event) => this.hear(event)
    recogniser.onerror = ({ error }) => {
      this.isCutOff = error === 'network' && this.cuts++ < lastAttempt
      if (this.isCutOff || harmless.includes(error)) return
      this.fail(refusals.includes(error) ? 'trenerAI.micDenied' : 'trenerAI.micError')
    }
    recogniser.onend = () => {
      this.keepInterim()
      this.nextResult = 0
      if (this.isCutOff) this.startLater()
      else this.start()
      this.isCutOff = false
    }
    this.watchdog = setInterval(() => this.wakeIfQuiet(), watchEveryMs)
    this.start()
  }

  get text(): string {
    return (this.final + this.interim).trim()
  }

  /** The screen was cleared; the talk goes on. */
  forget(): void {
    this.final = ''
    this.interim = ''
  }

  stop(): void {
    if (this.isOver) return
    this.isOver = true
    clearInterval(this.watchdog)
    Object.assign(this.recogniser, { onresult: null, onerror: null, onend: null })
    forceStop(this.recogniser)
    this.keepInterim()
  }

  private hear({ results }: RecognitionEvent): void {
    if (this.isOver) return
    this.lastHeardAt = Date.now()
    this.cuts = 0
    // Only the phone's recogniser has this mark. It gives one phrase at a time, and may repeat the last.
    const isPhones = this.recogniser._active !== undefined
    let interim = ''
    for (const [place, result] of Array.from(results).entries()) {
      const phrase = result[0].transcript
      if (!result.isFinal) interim += `${phrase} `
      else if (isPhones) this.addPhrase(phrase.trim())
      else if (place >= this.nextResult) {
        this.final += `${phrase.trim()} `
        this.nextResult = place + 1
      }
    }
    this.interim = interim
    this.options.onHeard()
  }

  private addPhrase(phrase: string): void {
    if (!phrase || phrase === this.lastPhrase) return
    this.lastPhrase = phrase
    this.final += `${phrase} `
  }

  private keepInterim(): void {
    if (this.interim.trim()) this.final += `${this.interim.trim()} `
    this.interim = ''
  }

  private start(attempt = 0): void {
    if (this.isOver) return
    // Browsers listen for one at a time. Whoever dictates a note meanwhile is let finish.
    if ([...aktywneMikrofony].some((other) => other !== this.recogniser)) return this.startLater()
    try {
      this.recogniser.start()
      this.lastHeardAt = Date.now()
    } catch {
      if (attempt === lastAttempt) return this.fail('trenerAI.micError')
      setTimeout(() => this.start(attempt + 1), Math.min(500 * (attempt + 1), 4000))
      return
    }
    if (this.recogniser.__zablokowany) this.fail('trenerAI.micError')
  }

  private startLater(): void {
    this.lastHeardAt = Date.now()
    setTimeout(() => this.start(), watchEveryMs)
  }

  private wakeIfQuiet(): void {
    const heardAt = this.lastHeardAt
    if (Date.now() - heardAt <= quietMs) return
    try {
      this.recogniser.stop()
    } catch {
      // It had ended already.
    }
    // Its end may have started it again by then.
    setTimeout(() => this.lastHeardAt === heardAt && this.start(), wakeAfterMs)
  }

  private fail(reason: ListeningFailure): void {
    if (this.isOver) return
    this.stop()
    this.options.onFailure(reason)
  }
}

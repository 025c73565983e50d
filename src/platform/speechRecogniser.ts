// The page's one recogniser class: the browser's or the phone's, guarded against loops and known to the registry.
import { isNativeApp } from './device'
import {
  bezpiecznikStartow,
  bledyBlokujaceMikrofon,
  dodajRejestrMikrofonow,
  forceStop,
  installMicAutoStop,
} from './microphones'
import { NativeSpeechRecognition } from './native/NativeSpeechRecognition'
import type { Recogniser, RecogniserClass } from './recogniserTypes'

const END_POLL_MS = 100
/** Lets the screen take the last words into its state before the caller reads it. */
const AFTER_END_MS = 80

const page = globalThis as { SpeechRecognition?: RecogniserClass; webkitSpeechRecognition?: RecogniserClass }

function installedClass(): RecogniserClass | undefined {
  return page.SpeechRecognition ?? page.webkitSpeechRecognition
}

function install(Class: RecogniserClass | undefined): void {
  page.SpeechRecognition = Class
  page.webkitSpeechRecognition = Class
}

/** The only way to get a recogniser; nothing where the browser has none. The first call sets the class up. */
export function createRecogniser(): Recogniser | undefined {
  if (isNativeApp()) install(NativeSpeechRecognition)
  else installSpeechRestartGuard()
  const Class = dodajRejestrMikrofonow(installedClass())
  install(Class)
  installMicAutoStop()
  return Class && new Class()
}

/** Brave offers the class, but no service answers behind it. */
export function checkSpeechSupport(): { ok: true; reason: null } | { ok: false; reason: 'no-api' | 'brave' } {
  if (!isNativeApp() && !installedClass()) return { ok: false, reason: 'no-api' }
  return 'brave' in navigator ? { ok: false, reason: 'brave' } : { ok: true, reason: null }
}

/** A recogniser that was refused the microphone, or that keeps restarting, can never be started again. */
export function installSpeechRestartGuard(): void {
  const Base = installedClass()
  if (!Base || Base.__kelvoStraz) return

  class GuardedRecogniser extends Base {
    static override __kelvoStraz = true
    override __zablokowany = false
    private __starty: number[] = []

    constructor() {
      super()
      this.addEventListener?.('error', ({ error }) => {
        if (bledyBlokujaceMikrofon.includes(error)) this.__zablokowany = true
      })
    }

    override start(...settings: unknown[]) {
      if (this.__zablokowany) return
      const now = Date.now()
      const { swieze, blokuj } = bezpiecznikStartow(this.__starty, now)
      this.__starty = [...swieze, now]
      if (!blokuj) return super.start(...settings)
      this.__zablokowany = true
      console.warn('[KELVO Voice] Zatrzymano pętlę ponownych startów mikrofonu (bezpiecznik).')
    }
  }
  install(GuardedRecogniser)
}

/** Resolves once the last words have arrived, or after the time-out. Never rejects. */
export function stopRecognizerAndWait(recogniser: Recogniser | null | undefined, timeoutMs = 1500): Promise<void> {
  if (!recogniser) return Promise.resolve()
  return new Promise((resolve) => {
    const poll = setInterval(() => recogniser._active === false && ended(), END_POLL_MS)
    const timeout = setTimeout(ended, timeoutMs)
    function ended() {
      clearInterval(poll)
      clearTimeout(timeout)
      setTimeout(resolve, AFTER_END_MS)
    }
    recogniser.addEventListener?.('end', ended)
    if (!forceStop(recogniser)) ended()
  })
}

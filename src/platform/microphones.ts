// Knows which recognisers are listening, and switches every microphone off when the person moves on.
import { awaitsSpeech } from './fieldSpeech'
import type { Recogniser, RecogniserClass } from './recogniserTypes'

declare global {
  /** A recording of `platform/recorder` is running. */
  var __kelvoDyktafonAktywny: boolean | undefined
}

/** Fired on the window by every stop-all, with the detail `{ wszystkie }`. */
export const zdarzenieWylaczMikrofon = 'kelvo:wylacz-mikrofon'
export const przerwaPoWylaczeniuMs = 3000
export const bledyBlokujaceMikrofon: readonly string[] = ['not-allowed', 'service-not-allowed', 'audio-capture']
export const aktywneMikrofony = new Set<Recogniser>()

const START_LOOP_WINDOW_MS = 3000
const START_LOOP_LIMIT = 10

/** Stops every recogniser, the permanent ones only with `wszystkie`, and tells how many there were. */
export function wylaczMikrofony({ wszystkie = false } = {}): number {
  const listening = [...aktywneMikrofony].filter((recogniser) => wszystkie || !recogniser.__staly)
  listening.forEach(forceStop)
  globalThis.window?.dispatchEvent(new CustomEvent(zdarzenieWylaczMikrofon, { detail: { wszystkie } }))
  return listening.length
}

/** Stops a recogniser so that a restart from its end handler is ignored. False when it refused to stop. */
export function forceStop(recogniser: Recogniser): boolean {
  recogniser.__wylaczonyDo = Date.now() + przerwaPoWylaczeniuMs
  aktywneMikrofony.delete(recogniser)
  try {
    recogniser.stop()
    return true
  } catch {
    return false
  }
}

export function jestWPrzerwie(recogniser: Recogniser, now = Date.now()): boolean {
  return (recogniser.__wylaczonyDo ?? 0) > now
}

export function bezpiecznikStartow(startTimes: readonly number[], now: number): { swieze: number[]; blokuj: boolean } {
  const swieze = startTimes.filter((time) => now - time < START_LOOP_WINDOW_MS)
  return { swieze, blokuj: swieze.length >= START_LOOP_LIMIT }
}

/** The same class, whose instances stand in `aktywneMikrofony` while they listen. */
export function dodajRejestrMikrofonow(Base: RecogniserClass | undefined): RecogniserClass | undefined {
  if (!Base || Base.__kelvoRejestr) return Base
  return class MikrofonZRejestrem extends Base {
    static override __kelvoRejestr = true

    override start(...settings: unknown[]) {
      if (jestWPrzerwie(this)) return
      aktywneMikrofony.add(this)
      return super.start(...settings)
    }

    override stop() {
      aktywneMikrofony.delete(this)
      return super.stop()
    }

    override abort() {
      aktywneMikrofony.delete(this)
      return super.abort ? super.abort() : super.stop()
    }
  }
}

const MICROPHONE_SIGNS = '[data-mikrofon], .lucide-mic, .lucide-mic-off, .lucide-audio-lines'

export function jestPrzyciskiemMikrofonu(element: Element): boolean {
  return Boolean(element.closest('[data-mikrofon]') ?? element.querySelector(MICROPHONE_SIGNS))
}

/** Listens in the capture phase, before the page's own handlers. Calling it again adds nothing. */
export function installMicAutoStop(): void {
  document.addEventListener('click', stopOnButton, true)
  document.addEventListener('submit', stopOnSubmit, true)
  document.addEventListener('keydown', stopOnKey, true)
}

const leavesOn = (element: unknown) => element instanceof Element && element.closest('[data-zostaw-mikrofon]') !== null

/** It takes what is being said along, or has nothing to do with it. */
const sparesSpeech = (control: Element | null | undefined) => leavesOn(control) || awaitsSpeech(control)

function stopIfListening(): void {
  if (aktywneMikrofony.size > 0 || globalThis.__kelvoDyktafonAktywny) wylaczMikrofony()
}

function stopOnButton({ target }: MouseEvent): void {
  const button = target instanceof Element && target.closest('button, [role="button"], input[type="submit"]')
  if (button && !jestPrzyciskiemMikrofonu(button) && !sparesSpeech(button)) stopIfListening()
}

function stopOnSubmit({ submitter }: SubmitEvent): void {
  if (!sparesSpeech(submitter)) stopIfListening()
}

function stopOnKey({ key, target }: KeyboardEvent): void {
  if (key === 'Escape') {
    // A window that asks before it closes lets nothing go until it has its answer.
    if (!document.querySelector('[data-asks]') && !leavesOn(target)) stopIfListening()
  } else if (key === 'Enter' && target instanceof HTMLInputElement) {
    // It presses the button that sends the form.
    if (!sparesSpeech(target.form?.querySelector('[type="submit"]')) && !awaitsSpeech(target)) stopIfListening()
  }
}

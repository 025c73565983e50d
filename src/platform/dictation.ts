// One dictation from start to end, whichever way the device does it: listening live, or recording for the server.
import { translate } from '@/core/texts/text'
import { isDictationEnabled, notifyAiDisabled, showAiNotice } from './aiFlags'
import { showMicPermissionHelp } from './devicePermissions'
import { forceStop, zdarzenieWylaczMikrofon } from './microphones'
import type { Recogniser, RecognitionEvent } from './recogniserTypes'
import {
  cancelDictationRecording,
  type DictationNotice,
  isRecorderDictation,
  toggleDictation,
  type WriteOut,
} from './recorder'
import { createRecogniser, stopRecognizerAndWait } from './speechRecogniser'

export type DictationPhase = 'idle' | 'listening' | 'transcribing'

export interface DictationOwner {
  lang: string
  /** Asked whenever a pause has ended the live recogniser. */
  shouldRestart(): boolean
  /** "idle" comes last, whatever ended the dictation, and also when it never began. */
  onPhase(phase: DictationPhase): void
  onInterim(text: string): void
  onText(text: string): void
  /** Has a finished recording written out, in place of the plain `writeOut`. */
  write?: WriteOut
  /** The dictation was finished on purpose. A live recogniser still sends its last words until the promise resolves. */
  onFinished(lastWords: Promise<void>): void
}

export interface Dictation {
  recogniser?: Recogniser
  /** Ends it and lets what was said reach the owner. */
  finish(): void
  /** Ends it because its owner has gone. */
  abandon(): void
}

/** A browser refuses to start while it is still letting go of the microphone. */
const START_RETRY_DELAYS_MS = [250, 250, 250]
const RESTART_RETRY_DELAYS_MS = [300]

let newest: Dictation | undefined

/** One microphone at a time: a dictation that still runs is finished first, into its own field. */
export function startDictation(owner: DictationOwner): Dictation | undefined {
  if (!isDictationEnabled()) {
    notifyAiDisabled()
    return undefined
  }
  newest?.finish()
  newest = isRecorderDictation() ? record(owner) : listenLive(owner)
  return newest
}

function record(owner: DictationOwner): Dictation {
  let state: 'opening' | 'recording' | 'over' = 'opening'
  let hasOwner = true

  function setRecording(isRecording: boolean) {
    if (state === 'over') return
    state = isRecording ? 'recording' : 'over'
    owner.onPhase(isRecording ? 'listening' : 'idle')
  }

  function abandon() {
    hasOwner = false
    if (state === 'recording') void cancelDictationRecording()
    setRecording(false)
  }

  async function finish() {
    if (state !== 'recording') return setRecording(false)
    state = 'over'
    owner.onPhase('transcribing')
    await toggle(true)
    owner.onPhase('idle')
    if (hasOwner) owner.onFinished(Promise.resolve())
  }

  function toggle(isRecording: boolean) {
    function notify(notice: DictationNotice) {
      if (notice === 'no-permission') void showMicPermissionHelp()
      if (notice === 'error')
        showAiNotice(translate(isRecording ? 'notes.toastTranscribeError' : 'notes.toastRecordError'))
      // It was ended while the device was still asking for the microphone.
      if (notice === 'recording' && state === 'over') void cancelDictationRecording()
    }
    return toggleDictation({ isRecording, setRecording, notify, onText: owner.onText, write: owner.write })
  }

  void toggle(false).then(() => state === 'opening' && setRecording(false))
  return { finish, abandon }
}

function listenLive(owner: DictationOwner): Dictation | undefined {
  const recogniser = createRecogniser()
  if (!recogniser) {
    alert(translate('sek.useVoiceRecognition.brakRozpoznawaniaMowy'))
    return undefined
  }
  let isOver = false

  const end = () => {
    isOver = true
    recogniser.onend = null
    window.removeEventListener(zdarzenieWylaczMikrofon, abandon)
    owner.onPhase('idle')
  }

  const abandon = () => {
    if (isOver) return
    end()
    forceStop(recogniser)
  }

  const finish = () => {
    if (isOver) return
    end()
    owner.onFinished(stopRecognizerAndWait(recogniser))
  }

  const start = ([retryDelay, ...laterDelays]: number[]) => {
    if (isOver) return
    try {
      recogniser.start()
      if (recogniser.__zablokowany) abandon()
    } catch {
      if (retryDelay) setTimeout(start, retryDelay, laterDelays)
      else abandon()
    }
  }

  Object.assign(recogniser, { lang: owner.lang, continuous: true, interimResults: true })
  recogniser.onend = () => (owner.shouldRestart() ? start(RESTART_RETRY_DELAYS_MS) : abandon())
  recogniser.onresult = (event) => {
    const { final, interim } = newTexts(event)
    if (!isOver) owner.onInterim(interim)
    if (final) owner.onText(final)
  }
  recogniser.onerror = ({ error }) => {
    if (error === 'aborted') return
    console.warn('[KELVO Voice] Błąd rozpoznawania:', error)
    // Silence is a person thinking: the restart goes on listening.
    if (error === 'no-speech') return
    abandon()
    explain(error)
  }

  window.addEventListener(zdarzenieWylaczMikrofon, abandon)
  owner.onPhase('listening')
  start(START_RETRY_DELAYS_MS)
  return { recogniser, finish, abandon }
}

function newTexts({ results, resultIndex }: RecognitionEvent): { final: string; interim: string } {
  const news = Array.from(results).slice(resultIndex)
  const textOf = (isFinal: boolean) =>
    news.flatMap((result) => (result.isFinal === isFinal ? result[0].transcript : [])).join('')
  return { final: textOf(true).trim(), interim: textOf(false) }
}

function explain(error: string): void {
  if (error === 'network') alert(translate('notes.errorSpeechServicePc'))
  else if (error === 'audio-capture') alert(translate('notes.errorNoMicPc'))
  else if (error.endsWith('not-allowed')) alert(translate('sek.useVoiceRecognition.brakDostepuDoMikrofonu'))
  else showAiNotice(translate('sek.mikrofonApp.bladMikrofonu'))
}

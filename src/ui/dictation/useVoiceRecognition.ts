import { use, useEffect, useEffectEvent, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { getSpeechLang, translate } from '@/core/texts/text'
import { showAiNotice } from '@/platform/aiFlags'
import { type Dictation, type DictationPhase, startDictation } from '@/platform/dictation'
import { holdSpeech } from '@/platform/fieldSpeech'
import type { Recogniser } from '@/platform/recogniserTypes'
import { isRecorderDictation, noticeOf, RecordingNotSent } from '@/platform/recorder'
import { useNewest } from '../useNewest'
import { SpeechContext } from './useSpeechWithin'
import { useUnsentRecordings } from './useUnsentRecordings'

export interface VoiceOptions {
  /** Receives each finished text; with `saidAt`, one that was recorded earlier and is written out only now. */
  onText: (text: string, saidAt?: string) => void
  onStart?: () => void
  /** After `toggle` or `stop`, not after a stop-all. `onText` may still be called until `lastWords` resolves. */
  onStop?: (lastWords: Promise<void>) => void
  lang?: string
  /** Goes on listening after a pause. */
  autoRestart?: boolean
  /** Keeps a recording on the device until it is written out, for the next field with this subject. */
  subject?: string
}

export type VoiceRecognition = ReturnType<typeof useVoiceRecognition>

/** Dictation behind one toggle: live on a desktop, recorded and written out on a phone. It ends with the screen. */
export function useVoiceRecognition(options: VoiceOptions) {
  const [phase, setPhase] = useState<DictationPhase>('idle')
  /** For whoever asks before it is drawn. */
  const phaseNow = useRef(phase)
  const [interim, setInterim] = useState('')
  const newest = useNewest(options)
  const dictation = useRef<Dictation>(undefined)
  const recognitionRef = useRef<Recogniser>(undefined)
  const { unsent, write, ...recordings } = useUnsentRecordings(options.subject)
  /** What waits for a field of its own stands in the way of no other recording. */
  const sendsAgain = unsent.length > 0 && !options.subject

  /** A form waits for the words before it is saved. Somebody in a hurry presses twice, and both wait. */
  const onIdle = useRef<() => void>(undefined)
  const lastWords = useRef<Promise<void>>(undefined)
  const textsHeard = useRef(0)
  const tellForm = use(SpeechContext)
  const isSpeechPending = isRecorderDictation() ? phase !== 'idle' : interim !== ''
  const holdsSpeech = unsent.length > 0 || isSpeechPending
  const mayBeLost = !options.subject && holdsSpeech
  /** A live recogniser shows the last words only a moment after they were said. What could not be sent is not waited for. */
  const isUnderWay = phase !== 'idle'

  useEffect(() => () => dictation.current?.abandon(), [])

  const finishForForm = useEffectEvent(async (isStaying = false) => {
    if (phaseNow.current !== 'idle') {
      const other = onIdle.current
      const written = new Promise<void>((resolve) => {
        onIdle.current = () => {
          other?.()
          resolve()
        }
      })
      const heardBefore = textsHeard.current
      stop()
      // What outlasts the save or, with a subject, its field can be written out later.
      if (!isStaying && !options.subject) await recordings.awaitWords(written)
      await lastWords.current
      // A recogniser may end without making its last words final.
      if (interim && textsHeard.current === heardBefore) hear(interim)
    }
    return isStaying || Boolean(options.subject) || recordings.mayGo()
  })
  useEffect(() => (mayBeLost ? tellForm({ finish: () => finishForForm() }) : undefined), [mayBeLost, tellForm])
  useEffect(() => (isUnderWay ? holdSpeech((isStaying) => finishForForm(isStaying)) : undefined), [isUnderWay])

  function enter(next: DictationPhase) {
    phaseNow.current = next
    setPhase(next)
    if (next === 'idle') onIdle.current?.()
    setInterim('')
    if (next === 'idle') dictation.current = undefined
    if (next === 'listening') newest.current.onStart?.()
  }

  function hear(text: string, saidAt?: string) {
    textsHeard.current += 1
    const handOver = () => newest.current.onText(text, saidAt)
    if (onIdle.current) flushSync(handOver)
    else handOver()
  }

  function start() {
    onIdle.current = undefined
    dictation.current = startDictation({
      lang: options.lang ?? getSpeechLang(),
      shouldRestart: () => newest.current.autoRestart ?? true,
      onPhase: enter,
      onInterim: setInterim,
      onText: hear,
      write,
      onFinished(pending) {
        lastWords.current = pending
        newest.current.onStop?.(pending)
      },
    })
    recognitionRef.current = dictation.current?.recogniser
  }

  function stop() {
    dictation.current?.finish()
  }

  async function sendAgain() {
    enter('transcribing')
    try {
      await recordings.sendAgain(hear)
    } catch (error) {
      showAiNotice(noticeOf(error) || translate('notes.toastTranscribeError'))
      // One that the server can make nothing of would keep this field from ever recording another.
      const isAnswered = error instanceof RecordingNotSent && !error.cause
      if (isAnswered && sendsAgain && confirm(translate('leadCard.dropRecordingQuestion'))) recordings.dropUnsent()
    }
    enter('idle')
    newest.current.onStop?.(Promise.resolve())
  }

  function toggle() {
    if (dictation.current) stop()
    else if (sendsAgain) void sendAgain()
    else start()
  }

  return {
    ...recordings,
    isListening: phase === 'listening',
    isTranscribing: phase === 'transcribing',
    interimText: interim,
    toggle,
    /** The next press sends the last recording once more. */
    sendsAgain,
    unsentCount: unsent.length,
    /** What was said and is no text yet. */
    holdsSpeech,
    sendAgain,
    stop,
    recognitionRef,
  }
}

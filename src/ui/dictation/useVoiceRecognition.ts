import { useEffect, useRef, useState } from 'react'
import { getSpeechLang } from '@/core/text'
import { type Dictation, type DictationPhase, startDictation } from '@/platform/dictation'
import type { Recogniser } from '@/platform/recogniserTypes'
import { useNewest } from '../useNewest'

export interface VoiceOptions {
  /** Receives each finished text. */
  onText: (text: string) => void
  onStart?: () => void
  /** After `toggle` or `stop`, not after a stop-all. `onText` may still be called until `lastWords` resolves. */
  onStop?: (lastWords: Promise<void>) => void
  lang?: string
  /** Goes on listening after a pause. */
  autoRestart?: boolean
}

export type VoiceRecognition = ReturnType<typeof useVoiceRecognition>

/** Dictation behind one toggle: live on a desktop, recorded and written out on a phone. It ends with the screen. */
export function useVoiceRecognition(options: VoiceOptions) {
  const [phase, setPhase] = useState<DictationPhase>('idle')
  const [interim, setInterim] = useState('')
  const newest = useNewest(options)
  const dictation = useRef<Dictation>(undefined)
  const recognitionRef = useRef<Recogniser>(undefined)

  useEffect(() => () => dictation.current?.abandon(), [])

  function enter(next: DictationPhase) {
    setPhase(next)
    setInterim('')
    if (next === 'idle') dictation.current = undefined
    if (next === 'listening') newest.current.onStart?.()
  }

  function start() {
    dictation.current = startDictation({
      lang: options.lang ?? getSpeechLang(),
      shouldRestart: () => newest.current.autoRestart ?? true,
      onPhase: enter,
      onInterim: setInterim,
      onText: (text) => newest.current.onText(text),
      onFinished: (lastWords) => newest.current.onStop?.(lastWords),
    })
    recognitionRef.current = dictation.current?.recogniser
  }

  function stop() {
    dictation.current?.finish()
  }

  function toggle() {
    if (dictation.current) stop()
    else start()
  }

  return {
    isListening: phase === 'listening',
    isTranscribing: phase === 'transcribing',
    interimText: interim,
    toggle,
    stop,
    recognitionRef,
  }
}

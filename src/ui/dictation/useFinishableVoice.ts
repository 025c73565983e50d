import { useRef } from 'react'
import { useVoiceRecognition, type VoiceOptions } from './useVoiceRecognition'

/**
 * A dictation whose `finish()` ends it and resolves once the last spoken words have reached `onText`. It gives false when
 * the person would rather stay with a recording that could not be sent: without a `subject` it goes with its field.
 */
export function useFinishableVoice({ onText, onStop, ...options }: VoiceOptions) {
  const textsHeard = useRef(0)
  const lastWords = useRef<Promise<void>>(undefined)
  const onStopped = useRef<() => void>(undefined)

  const voice = useVoiceRecognition({
    ...options,
    onText(spoken, saidAt) {
      textsHeard.current += 1
      onText(spoken, saidAt)
    },
    onStop(pending) {
      lastWords.current = pending
      onStop?.(pending)
      onStopped.current?.()
    },
  })

  async function finish(): Promise<boolean> {
    if (options.subject) voice.beginSave()
    const heardBefore = textsHeard.current
    if (voice.isListening || voice.isTranscribing) {
      const stopped = new Promise<void>((resolve) => (onStopped.current = resolve))
      voice.stop()
      await voice.awaitWords(stopped)
    }
    await lastWords.current
    // A recogniser may end without making its last words final.
    if (voice.interimText && textsHeard.current === heardBefore) onText(voice.interimText)
    if (!options.subject) return voice.mayGo()
    voice.endSave()
    return !voice.isLeft()
  }

  return { ...voice, finish }
}

import { useRef } from 'react'
import { useVoiceRecognition, type VoiceOptions } from './useVoiceRecognition'

/** A dictation whose `finish()` ends it and resolves once the last spoken words have reached `onText`. */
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

  async function finish() {
    const heardBefore = textsHeard.current
    if (voice.isListening || voice.isTranscribing) {
      await new Promise<void>((resolve) => {
        onStopped.current = resolve
        voice.stop()
      })
    }
    await lastWords.current
    // A recogniser may end without making its last words final.
    if (voice.interimText && textsHeard.current === heardBefore) onText(voice.interimText)
  }

  return { ...voice, finish }
}

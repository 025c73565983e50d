import { useRef } from 'react'
import { flushSync } from 'react-dom'
import { useBusy } from '@/ui/useBusy'
import { useVoiceRecognition } from '@/ui/useVoiceRecognition'

/** The microphone of a draft, and a save that first lets the last spoken words reach that draft. */
export function useDraftDictation(onSpoken: (text: string) => void, onSave: () => unknown) {
  const [isSaving, run] = useBusy()
  const onSilence = useRef<() => void>(undefined)
  const voice = useVoiceRecognition({
    // Saving reads the draft as it was last drawn.
    onText: (text) => flushSync(() => onSpoken(text)),
    onStop: (lastWords) => void lastWords.then(() => onSilence.current?.()),
  })

  async function finishAndSave() {
    if (voice.isListening || voice.isTranscribing) {
      await new Promise<void>((resolve) => {
        onSilence.current = resolve
        if (voice.isListening) voice.stop()
      })
    }
    await onSave()
  }

  return { voice, isSaving, save: () => void run(finishAndSave) }
}

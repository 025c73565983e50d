import { flushSync } from 'react-dom'
import { useBusy } from '@/ui/useBusy'
import { useFinishableVoice } from '@/ui/useFinishableVoice'

/** The microphone of a draft, and a save that first lets the last spoken words reach that draft. */
export function useDraftDictation(onSpoken: (text: string) => void, onSave: () => unknown) {
  const [isSaving, run] = useBusy()
  // Saving reads the draft as it was last drawn.
  const voice = useFinishableVoice({ onText: (text) => flushSync(() => onSpoken(text)) })
  return { voice, isSaving, save: () => void run(() => voice.finish().then(onSave)) }
}

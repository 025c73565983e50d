import { flushSync } from 'react-dom'
import { translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import { isRecorderDictation } from '@/platform/recorder'
import { useFinishableVoice } from './useFinishableVoice'

/** The microphone of a note, which says what it is doing. After `finish()` the last words are drawn already. */
export function useNoteDictation(
  onText: (spoken: string, saidAt?: string) => void,
  setAiToast: SetToast,
  listeningText: string,
  subject?: string,
) {
  const isRecorder = isRecorderDictation()

  const voice = useFinishableVoice({
    subject,
    onStart: () => setAiToast({ type: 'ai', message: listeningText }),
    onText(spoken, saidAt) {
      flushSync(() => onText(spoken, saidAt))
      // A recording is done only with its text: a failed one keeps its error on the screen.
      if (isRecorder) setAiToast({ type: 'success', message: translate('notes.toastRecordingDone') })
    },
    onStop() {
      if (!isRecorder) setAiToast({ type: 'info', message: translate('notes.toastRecordingDone') })
    },
  })
  const isRecording = isRecorder && voice.isListening

  function toggle() {
    if (isRecording) setAiToast({ type: 'info', message: translate('notes.toastTranscribing') })
    voice.toggle()
  }

  return { ...voice, isRecording, toggle }
}

export type NoteDictation = ReturnType<typeof useNoteDictation>

import { translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import { finishSpeech } from '@/platform/fieldSpeech'
import { isRecorderDictation } from '@/platform/recorder'
import { useBusy } from '@/ui/useBusy'
import { useNoteDictation } from '@/ui/dictation/useNoteDictation'

interface Options {
  onSpoken: (text: string, saidAt?: string) => void
  onSave: () => unknown
  setAiToast: SetToast
  /** Announces a live dictation. */
  listeningText: string
  /** Keeps a recording on the device until it is written out. */
  subject?: string
  /** Its save ends what is being dictated beside it, too. That reaches its own field, and nobody waits for it. */
  endsOthers?: boolean
}

/** The microphone of a draft, and a save that first lets the last spoken words reach that draft, as `afterWords` does. */
export function useDraftDictation({ onSpoken, onSave, setAiToast, listeningText, subject, endsOthers }: Options) {
  const [isSaving, run] = useBusy()
  const startText = isRecorderDictation() ? translate('sek.App.nagrywamMowSwobodnieKliknijPonownieAby') : listeningText
  const voice = useNoteDictation(onSpoken, setAiToast, startText, subject)
  const afterWords = (act: () => unknown) =>
    void run(async () => {
      if (!(await voice.finish())) return
      if (endsOthers) void finishSpeech(true)
      await act()
    })
  return { voice, isSaving, afterWords, save: () => afterWords(onSave) }
}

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
  /** Its save ends what is being dictated beside it, too, and lets that reach its own field. */
  endsOthers?: boolean
}

/** The microphone of a draft, and a save that first lets the last spoken words reach that draft, as `afterWords` does. */
export function useDraftDictation({ onSpoken, onSave, setAiToast, listeningText, subject, endsOthers }: Options) {
  const [isSaving, run] = useBusy()
  const startText = isRecorderDictation() ? translate('sek.App.nagrywamMowSwobodnieKliknijPonownieAby') : listeningText
  const voice = useNoteDictation(onSpoken, setAiToast, startText, subject)
  async function finish(): Promise<boolean> {
    if (!(await voice.finish())) return false
    if (endsOthers) await finishSpeech(true)
    return !voice.isLeft()
  }
  const afterWords = (act: () => unknown) => void run(() => finish().then((isWhole) => isWhole && act()))
  return { voice, isSaving, afterWords, save: () => afterWords(onSave) }
}

import { translate } from '@/core/texts/text'
import { failureText } from '@/core/texts/userError'
import { setAiToast } from '@/ui/aiToast'

/** For something that the person asked for and that was not stored. An error with a sentence of its own says that. */
export function reportFailure(tag: string, error: unknown, sentence: string = translate('app.toastSaveError')): void {
  console.error(tag, error)
  setAiToast({ type: 'error', message: failureText(error, sentence) })
}

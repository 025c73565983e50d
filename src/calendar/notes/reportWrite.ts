import { translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'

/** Waits for a note's writer and hands its answer on. A failure is always told, a success only with `doneText`. */
export async function reportWrite(write: Promise<boolean>, setAiToast: SetToast, doneText?: string): Promise<boolean> {
  const wasStored = await write
  if (!wasStored) setAiToast({ type: 'error', message: translate('app.toastSaveError') })
  else if (doneText) setAiToast({ type: 'success', message: doneText })
  return wasStored
}

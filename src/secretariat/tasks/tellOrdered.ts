import { translate } from '@/core/texts/text'
import { db, isOffline } from '@/platform/database'
import { setAiToast } from '@/ui/aiToast'

/** `arrived` says that the secretariat has the order. Without a connection it still waits on this device. */
export async function tellOrdered(arrived: string): Promise<void> {
  setAiToast({ type: 'success', message: (await isOffline(db)) ? translate('app.toastSaved') : arrived })
}

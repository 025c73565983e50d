import type { NeedsSummary } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import { failureText } from '@/core/texts/userError'
import { db } from '@/platform/database'
import { setAiToast } from '@/ui/aiToast'
import { zapiszDrukTU } from '../drukTU'

/** Null takes the mark away. Answers whether it was stored. */
export async function saveInsurerMark(
  leadId: string,
  mark: NonNullable<NeedsSummary['drukTU']> | null,
): Promise<boolean> {
  try {
    await zapiszDrukTU(db, leadId, mark)
  } catch (error) {
    console.error('[APK druk TU]', error)
    setAiToast({ type: 'error', message: failureText(error, translate('sek.Apk.nieUdaloSieZapisac')) })
    return false
  }
  const message = translate(
    mark ? 'sek.Apk.zapisanoApkZrobionaUTowarzystwa' : 'sek.Apk.cofnietoZnacznikApkUTowarzystwa',
  )
  setAiToast({ type: 'success', message })
  return true
}

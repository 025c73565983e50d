import type { Lead } from '@/core/records/lead'
import { intlLocale, translate } from '@/core/texts/text'
import { callFunction } from '@/platform/callFunction'
import { setAiToast } from '@/ui/aiToast'

/** The Polish word holds in every language. Greek capitals lose their accents, and the Turkish i keeps its dot. */
export function confirmsForgetting(typed: string): boolean {
  const inCapitals = (word: string) => word.trim().toLocaleUpperCase(intlLocale())
  return ['USUWAM', inCapitals(translate('sek.OknoZapomnienia.usuwam'))].includes(inCapitals(typed))
}

/** With `saleId` he was sold on the exchange, and what stayed with his seller is erased. */
export type ClientToForget = Pick<Lead, 'id' | 'name' | 'fullName' | 'agentEmail'> & { saleId?: string }

/** `others`: the ids of what `gdprOtherRecords` has named and is about the same person. */
export async function handleGdprForget(
  { id, saleId }: ClientToForget,
  typed: string,
  others: readonly string[] = [],
): Promise<boolean> {
  if (!confirmsForgetting(typed)) return false
  try {
    const { answer } = await callFunction('gdprForgetClient', saleId ? { saleId } : { leadId: id, others })
    if (!answer.success) throw new Error(answer.error ?? translate('sek.App.operacjaNiePowiodlaSie'))
    setAiToast({ type: 'success', message: translate('gdpr.forgetSuccessToast') })
    return true
  } catch (error) {
    console.error('Błąd realizacji prawa do bycia zapomnianym:', error)
    setAiToast({ type: 'error', message: translate('gdpr.forgetError') })
    return false
  }
}

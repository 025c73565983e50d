import { translate } from '@/core/text'
import { callFunction } from '@/platform/callFunction'
import { setAiToast } from '@/ui/aiToast'

/** The Polish word holds in every language. */
export function confirmsForgetting(typed: string): boolean {
  return ['USUWAM', translate('sek.OknoZapomnienia.usuwam').toUpperCase()].includes(typed.trim().toUpperCase())
}

export async function handleGdprForget(leadId: string, typed: string): Promise<boolean> {
  if (!confirmsForgetting(typed)) return false
  try {
    const { answer } = await callFunction('gdprForgetClient', { leadId })
    if (!answer.success) throw new Error(answer.error ?? translate('sek.App.operacjaNiePowiodlaSie'))
    setAiToast({ type: 'success', message: translate('gdpr.forgetSuccessToast') })
    return true
  } catch (error) {
    console.error('Błąd realizacji prawa do bycia zapomnianym:', error)
    setAiToast({ type: 'error', message: translate('gdpr.forgetError') })
    return false
  }
}

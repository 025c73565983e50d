import type { Lead } from '@/core/records/lead'
import { translate } from '@/core/text'
import type { SetToast } from '@/core/toastMessage'
import { callFunction } from '@/platform/callFunction'

interface Deps {
  forgetLead: Lead | null
  setForgetLead(lead: null): void
  setIsForgetModalOpen(isOpen: boolean): void
  setExpandedLeadId(leadId: null): void
  setAiToast: SetToast
}

/** The Polish word holds in every language. */
export function confirmsForgetting(typed: string): boolean {
  return ['USUWAM', translate('sek.OknoZapomnienia.usuwam').toUpperCase()].includes(typed.trim().toUpperCase())
}

export async function handleGdprForget(deps: Deps, typed: string): Promise<void> {
  if (!deps.forgetLead || !confirmsForgetting(typed)) return
  try {
    const { answer } = await callFunction('gdprForgetClient', { leadId: deps.forgetLead.id })
    if (!answer.success) throw new Error(answer.error ?? translate('sek.App.operacjaNiePowiodlaSie'))
    deps.setIsForgetModalOpen(false)
    deps.setForgetLead(null)
    deps.setExpandedLeadId(null)
    deps.setAiToast({ type: 'success', message: translate('gdpr.forgetSuccessToast') })
  } catch (error) {
    console.error('Błąd realizacji prawa do bycia zapomnianym:', error)
    deps.setAiToast({ type: 'error', message: translate('gdpr.forgetError') })
  }
}

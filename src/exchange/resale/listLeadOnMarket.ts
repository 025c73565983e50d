import { marketRules } from '@/core/leads/marketLeads'
import type { ListingTerms } from '@/core/records/exchange'
import { translate } from '@/core/texts/text'
import { setAiToast } from '@/ui/aiToast'
import { callLeadHub, outcomeOf } from '../hubService'

/** "closed" ends the window: it was listed, or no other terms would help. Otherwise what was typed stays. */
export async function handleListLeadOnMarket(leadId: string, terms: ListingTerms): Promise<'closed' | 'open'> {
  const outcome = await outcomeOf(callLeadHub('gieldaWystaw', { akcja: 'wystaw', leadId, ...terms }))
  if (outcome.success) {
    setAiToast({
      type: 'success',
      message: translate('sek.akcjeKlienta.leadWystawiony', { kwota: marketRules.LISTING_FEE }),
    })
    return 'closed'
  }
  console.error('Błąd wystawiania:', outcome.error)
  setAiToast({ type: 'error', message: outcome.error || translate('app.toastExchangeError') })
  return outcome.kod ? 'closed' : 'open'
}

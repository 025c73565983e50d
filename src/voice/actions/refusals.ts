// Why an action on a client who was found is not carried out.
import { leadDisplayName } from '@/core/leads/leadNames'
import type { Lead } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import type { Outcome } from './batch'

export function beyondAccess(lead: Lead): Outcome {
  return { line: translate('quickCapture.noPermission', { name: leadDisplayName(lead) }) }
}

export function beyondFinanceAccess(): Outcome {
  return { line: translate('delegation.financeBlocked') }
}

export function staysBuyer(lead: Lead): Outcome {
  return { line: translate('sek.akcjeKlienta.pozostajeKlientem', { nazwa: leadDisplayName(lead) }) }
}

export function withoutPhone(lead: Lead): Outcome {
  return { line: translate('quickCapture.noPhone', { name: leadDisplayName(lead) }) }
}

// What the guide puts into real forms and windows. None of it can be saved.
import type { SetStateAction } from 'react'
import type { Lead } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import type { SetToast } from '@/ui/toastMessage'
import { emptyNewLead, type NewLeadForm } from '@/leads/emptyForms'
import { guideDemoId } from '@/leads/list/guideSamples'

export const guideDemoLead = {
  name: 'Jan Przykładowy',
  phone: '600 000 000',
  email: 'jan.przykladowy@example.com',
  companyName: 'Przykładowa Sp. z o.o.',
  needs: 'ubezpieczenie na życie i zdrowie',
  amount: '200',
  clientIdentity: 'pan ze stacji benzynowej',
  source: 'Głosowo (AI)',
} satisfies Partial<NewLeadForm>

const demoFields = Object.keys(guideDemoLead) as (keyof typeof guideDemoLead)[]

export function holdsDemoLead(form: NewLeadForm): boolean {
  return demoFields.every((field) => form[field] === guideDemoLead[field])
}

/** Nothing that the person has typed is overwritten. */
export function withDemoLead(form: NewLeadForm): NewLeadForm {
  const isTyped = demoFields.some((field) => field !== 'source' && form[field].trim())
  return isTyped ? form : { ...form, ...guideDemoLead }
}

export function withoutDemoLead(form: NewLeadForm): NewLeadForm {
  if (!holdsDemoLead(form)) return form
  return { ...form, ...Object.fromEntries(demoFields.map((field) => [field, emptyNewLead[field]])) }
}

/** The first thing that the person types, says or scans clears the sample away: none of it belongs to his client. */
export function inPlaceOfDemoLead(change: SetStateAction<NewLeadForm>): (form: NewLeadForm) => NewLeadForm {
  return (form) => (typeof change === 'function' ? change(withoutDemoLead(form)) : change)
}

/** A client's double for a window that is only shown: no stored lead has its id. */
export function standInFor(lead: Lead): Lead {
  return { ...lead, id: guideDemoId }
}

export function isStandIn(lead: Lead | null): boolean {
  return lead?.id === guideDemoId
}

export function declineDemo({ setAiToast }: { setAiToast: SetToast }): void {
  setAiToast({ type: 'info', message: translate('sek.KelvoGuideOverlay.toTylkoPokaz') })
}

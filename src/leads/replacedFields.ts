// What a proposal would change on a client's card, for whoever decides about it or is told.
import { hasAnnualAmount } from '@/core/leads/sale'
import type { LeadFields } from '@/core/records/lead'
import { translate, withColon } from '@/core/texts/text'

const labels = {
  companyName: 'gdpr.pdf.fields.companyName',
  nip: 'gdpr.pdf.fields.nip',
  address: 'leadCard.address',
  amount: 'leadCard.premium',
  policyType: 'leadCard.product',
  job: 'leadCard.job',
} satisfies Partial<Record<keyof LeadFields, string>>

type Field = keyof typeof labels

export interface ReplacedField {
  field: Field
  /** Whether something else stands there. */
  isTyped: boolean
  /** "Adres: „Lipowa 1” → „Rynek 5”" */
  text: string
}

/** A premium of another period than before is named with it. */
function withPeriod(before: LeadFields, changes: LeadFields): LeadFields[] {
  const both = [before, { ...before, ...changes }]
  const [wasAnnual, isAnnual] = both.map(hasAnnualAmount)
  if (!changes.amount || wasAnnual === isAnnual) return [before, changes]
  const periodOf = (fields: LeadFields) => translate(hasAnnualAmount(fields) ? 'leadCard.perYear' : 'leadCard.perMonth')
  const [old, now] = both.map((fields) => ({
    ...fields,
    amount: fields.amount && `${fields.amount} ${periodOf(fields)}`,
  }))
  return [old, { ...changes, amount: now.amount }]
}

export function replacedFields(before: LeadFields, changes: LeadFields): ReplacedField[] {
  const shown = withPeriod(before, changes)
  return (Object.keys(labels) as Field[]).flatMap((field) => {
    const [old, now] = shown.map((fields) => String(fields[field] ?? '').trim())
    if (!now || old === now) return []
    const values = [old, now].filter(Boolean).map((text) => translate('common.quoted', { text }))
    return { field, isTyped: old !== '', text: `${withColon(translate(labels[field]))} ${values.join(' → ')}` }
  })
}

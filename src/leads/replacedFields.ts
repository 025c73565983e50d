// What a proposal would change on a client's card, for whoever decides about it or is told.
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

export function replacedFields(before: LeadFields, changes: LeadFields): ReplacedField[] {
  return (Object.keys(labels) as Field[]).flatMap((field) => {
    const [old, now] = [before, changes].map((fields) => String(fields[field] ?? '').trim())
    if (!now || old === now) return []
    const values = [old, now].filter(Boolean).map((text) => translate('common.quoted', { text }))
    return { field, isTyped: old !== '', text: `${withColon(translate(labels[field]))} ${values.join(' → ')}` }
  })
}

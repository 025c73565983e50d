// What the register, a business card and a dictated description put into the form of a new lead.
import type { BusinessCard, Company } from '@/core/records/company'
import { translate } from '@/core/texts/text'
import type { NewLeadForm } from '../emptyForms'
import { companyAddress } from './lookupCompany'

/** What was not recognised leaves the form's value as it is. */
function withFound(form: NewLeadForm, found: Partial<NewLeadForm>): NewLeadForm {
  return { ...form, ...Object.fromEntries(Object.entries(found).filter(([, value]) => value)) }
}

/** What was typed since the register was asked stands: `asked` is the form of that moment. */
export function applyCompany(form: NewLeadForm, company: Company, asked = form): NewLeadForm {
  const typedSince = Object.entries(form).filter(([field, text]) => text !== asked[field as keyof NewLeadForm])
  const filled = withFound(form, {
    companyName: company.nazwa,
    address: companyAddress(company),
    birthdate: company.dataRozpoczeciaDzialalnosci?.slice(0, 4),
    clientIdentity: company.opisAI || (company.pkd && `Branża: ${company.pkd}`),
    phone: company.telefon,
    email: company.email,
    ...(company.opisAI && { clientType: 'Instytucja', name: company.nazwa }),
    message: company.www && [form.message, `Strona www: ${company.www}`].filter(Boolean).join('\n'),
  })
  return { ...filled, ...Object.fromEntries(typedSince) }
}

const noteLabelKeys = [
  ['position', 'addLead.cardNotePosition'],
  ['website', 'addLead.cardNoteWebsite'],
  ['phone2', 'addLead.cardNotePhone2'],
] as const

export function applyScannedCard(form: NewLeadForm, card: Partial<BusinessCard>): NewLeadForm {
  const { clientType, name, company, phone, email, address, nip } = card
  const isInstitution = clientType === 'Instytucja'
  const notes = noteLabelKeys.map(([field, labelKey]) => card[field] && `${translate(labelKey)}: ${card[field]}`)
  return withFound(form, {
    clientType,
    name: name || (isInstitution ? company : ''),
    companyName: company,
    contactPerson: isInstitution ? name : '',
    phone,
    email,
    address,
    nip,
    message: [form.message, ...notes].filter(Boolean).join('\n'),
    source: 'Wizytówka (AI)',
  })
}

export function applyParsedLead(form: NewLeadForm, answer: unknown): NewLeadForm {
  const parsed: Record<string, unknown> = Object(Array.isArray(answer) ? answer[0] : answer)
  const clientType = (['Osoba', 'Instytucja'] as const).find((type) => type === parsed.clientType)
  const [name, companyName] = [flatText(parsed.name), flatText(parsed.job)]
  return withFound(form, {
    clientType,
    name,
    companyName,
    contactPerson: clientType === 'Instytucja' && companyName ? name : '',
    clientIdentity: flatText(parsed.extraInfo),
    birthdate: flatText(parsed.age),
    needs: flatText(parsed.product),
    amount: flatText(parsed.premium),
    phone: flatText(parsed.phone),
    email: flatText(parsed.email),
    address: flatText(parsed.address),
    message: flatText(parsed.message),
    source: 'Głosowo (AI)',
  })
}

/** Models answer with numbers, lists and records where a text was asked for. */
export function flatText(value: unknown): string {
  if (value === null || value === undefined) return ''
  return typeof value === 'object' ? Object.values(value).map(flatText).filter(Boolean).join(', ') : String(value)
}

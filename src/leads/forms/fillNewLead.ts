// What the register, a business card and a dictated description put into the form of a new lead.
import { addressesIn } from '@/core/contact/emails'
import { phoneKeys } from '@/core/contact/phoneNumbers'
import { areTwoPeople, isNearlySameName, matchLeadsByName, nameTokens } from '@/core/leads/leadNames'
import { filledSources } from '@/core/leads/leadVocabulary'
import { changedValues } from '@/core/merging/changedValues'
import { namesAgree } from '@/core/people/people'
import type { BusinessCard, Company } from '@/core/records/company'
import { translate } from '@/core/texts/text'
import { emptyNewLead, type NewLeadForm } from '../emptyForms'
import { companyAddress } from './lookupCompany'

/** What was not recognised leaves the form's value as it is. */
function withFound(form: NewLeadForm, found: Partial<NewLeadForm>): NewLeadForm {
  return { ...form, ...Object.fromEntries(Object.entries(found).filter(([, value]) => value)) }
}

type Described = Partial<Record<'name' | 'company' | 'phone' | 'phone2' | 'email', string>>

/**
 * The form outlasts "cancel", so it may still hold a client who was not added after all. His words do not belong to
 * the next one, who is known by another name and, unless the form was given up, by another number or address. What was
 * typed since then stays. Whose client it becomes is no matter of his, and stays as chosen.
 */
function formFor(found: Described, form: NewLeadForm, givenUp: NewLeadForm | null): NewLeadForm {
  const { agentEmail } = form
  if (givenUp && isNamedOtherwise(found, givenUp))
    return { ...emptyNewLead, ...changedValues(givenUp, form), agentEmail }
  return isSomebodyElse(found, form) ? { ...emptyNewLead, agentEmail } : form
}

/** Not a word in common, not even a misspelt one, or a relative's name. */
function isNamedOtherwise(found: Described, given: NewLeadForm): boolean {
  const { name, contactPerson, companyName } = given
  const person = given.clientType === 'Instytucja' ? contactPerson : name
  if (areTwoPeople(found.name ?? '', person) && !namesAgree(companyName, found.company)) return true
  const [said, known] = [
    [found.name, found.company],
    [name, contactPerson, companyName],
  ].map((names) => nameTokens(names.join(' ')))
  return said.length > 0 && known.length > 0 && !said.some((one) => known.some((other) => isNearlySameName(one, other)))
}

function isSomebodyElse(found: Described, form: NewLeadForm): boolean {
  const { name, contactPerson, companyName } = form
  const isCompany = form.clientType === 'Instytucja' || (!companyName && namesAgree(name, found.company))
  const company = companyName || (isCompany ? name : '')
  const isFromThere = namesAgree(company, found.company)
  // Whoever works for a company adds to what is typed about it.
  if (isCompany && isFromThere) return false
  const isByCompany = isCompany && !(contactPerson && found.name)
  const [typed, next] = isByCompany ? [company, found.company] : [isCompany ? contactPerson : name, found.name]
  if (!typed?.trim() || !next?.trim() || namesAgree(typed, next)) return false
  // Colleagues share their company's number and address.
  return isFromThere ? matchLeadsByName([{ name: typed }], next).length === 0 : canTellApart(found, form)
}

function canTellApart(found: Described, form: NewLeadForm): boolean {
  const marksOf = ({ phone, phone2, email }: Described) => [
    ...phoneKeys([phone, phone2].join(', ')),
    ...addressesIn(email),
  ]
  const marks = marksOf(form)
  const areKnown = (form.phone && found.phone) || (form.email && found.email)
  return !!areKnown && !marksOf(found).some((mark) => marks.includes(mark))
}

/** A source that somebody chose or typed, such as a fair, says more than how the form was filled. */
function sourceOf({ source }: NewLeadForm, filled: (typeof filledSources)[number]): string {
  return [emptyNewLead.source, '', ...filledSources].includes(source.trim()) ? filled : source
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

const exactFields = ['phone', 'email', 'address', 'nip'] as const

/** What was typed while a card or a description was read stands: `asked` is the form before, and a reader mistakes digits. */
export function withTyped(filled: NewLeadForm, form: NewLeadForm, asked: NewLeadForm): NewLeadForm {
  const typed = exactFields.filter((field) => form[field] && form[field] !== asked[field])
  return { ...filled, ...Object.fromEntries(typed.map((field) => [field, form[field]])) }
}

const noteLabelKeys = [
  ['position', 'addLead.cardNotePosition'],
  ['website', 'addLead.cardNoteWebsite'],
  ['phone2', 'addLead.cardNotePhone2'],
] as const

export function applyScannedCard(
  before: NewLeadForm,
  card: Partial<BusinessCard>,
  givenUp: NewLeadForm | null = null,
): NewLeadForm {
  const form = formFor(card, before, givenUp)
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
    source: sourceOf(form, 'Wizytówka (AI)'),
  })
}

const recordIn = (answer: unknown): Record<string, unknown> => Object(Array.isArray(answer) ? answer[0] : answer)

const describedBy = 'name job extraInfo age product premium phone email address message'.split(' ')

/** Models answer with an empty record, or with words of their own, when they have made out nothing. */
export function describesSomebody(answer: unknown): boolean {
  const parsed = recordIn(answer)
  return describedBy.some((field) => flatText(parsed[field]).trim())
}

export function applyParsedLead(before: NewLeadForm, answer: unknown, givenUp: NewLeadForm | null = null): NewLeadForm {
  const parsed = recordIn(answer)
  const clientType = (['Osoba', 'Instytucja'] as const).find((type) => type === parsed.clientType)
  const [name, companyName] = [flatText(parsed.name), flatText(parsed.job)]
  const [phone, email] = [flatText(parsed.phone), flatText(parsed.email)]
  // Of a person it is the profession.
  const company = clientType === 'Instytucja' ? companyName : ''
  const form = formFor({ name, company, phone, email }, before, givenUp)
  return withFound(form, {
    clientType,
    name,
    companyName,
    contactPerson: clientType === 'Instytucja' && companyName ? name : '',
    clientIdentity: flatText(parsed.extraInfo),
    birthdate: flatText(parsed.age),
    needs: flatText(parsed.product),
    amount: flatText(parsed.premium),
    phone,
    email,
    address: flatText(parsed.address),
    message: flatText(parsed.message),
    source: sourceOf(form, 'Głosowo (AI)'),
  })
}

/** Models answer with numbers, lists and records where a text was asked for. */
export function flatText(value: unknown): string {
  if (value === null || value === undefined) return ''
  return typeof value === 'object' ? Object.values(value).map(flatText).filter(Boolean).join(', ') : String(value)
}

// By what two records are told to be about one person, or about two of one name.
import { addressesIn } from '../emails'
import { foldAccents } from '../foldText'
import { phoneDigits, phoneKeys } from '../phoneNumbers'
import { clientPolicies } from '../policies/policies'
import type { LeadFields } from '../records/lead'
import type { Policy } from '../records/policy'
import { dayOfSerial } from '../time/days'
import { leadingDateParts } from '../time/readTimes'

export const markKinds = ['phone', 'email', 'nip', 'born'] as const

export interface KnownBy {
  marks: Record<(typeof markKinds)[number], string[]>
  /** Of his policies. */
  numbers: Set<string>
}

type Marked = Pick<KnownBy, 'marks'>

/** "Lis Sp. z o.o." is "LIS SP Z OO" elsewhere. */
export function nameKey(name: string | undefined): string {
  return foldAccents(name)
    .replace(/[."'„”]/g, '')
    .split(/[\s,–-]+/)
    .filter(Boolean)
    .sort()
    .join(' ')
}

/** Only a text with a digit is a number: many write "w trakcie". */
export function policyNumberKey({ number }: Pick<Policy, 'number'>): string {
  const key = String(number ?? '')
    .replace(/[\s/.-]/g, '')
    .toLowerCase()
  return /\d/.test(key) ? key : ''
}

export function marksOf({ phone, email, nip, birthdate }: LeadFields): KnownBy['marks'] {
  const text = birthdate?.trim() ?? ''
  const born = leadingDateParts(dayOfSerial(text) || text)
  return {
    phone: phoneKeys(phone),
    email: addressesIn(email),
    nip: [phoneDigits(nip)].filter(Boolean),
    born: born ? [[born.year, born.month, born.day].join('-')] : [],
  }
}

export function knownBy(lead: LeadFields): KnownBy {
  return { marks: marksOf(lead), numbers: new Set(clientPolicies(lead).map(policyNumberKey).filter(Boolean)) }
}

export function hasMarks({ marks }: Marked): boolean {
  return markKinds.some((kind) => marks[kind].length > 0)
}

export function sharesAny(some: readonly string[], others: readonly string[]): boolean {
  return some.some((one) => others.includes(one))
}

export function sharedKinds({ marks: one }: Marked, { marks: other }: Marked): number {
  return markKinds.filter((kind) => sharesAny(one[kind], other[kind])).length
}

/** Father and son often have one name and one phone. */
export function areTwoPeople({ marks: one }: Marked, { marks: other }: Marked): boolean {
  return (['nip', 'born'] as const).some(
    (kind) => one[kind].length > 0 && other[kind].length > 0 && !sharesAny(one[kind], other[kind]),
  )
}

/** Of two with one name, when one side knows no more of him. */
export function couldBeOne(one: Marked, other: Marked): boolean {
  return (!hasMarks(one) || !hasMarks(other)) && !areTwoPeople(one, other)
}

/** The same, or when they share something that both sides know. */
export function areAlike(one: Marked, other: Marked): boolean {
  return couldBeOne(one, other) || (sharedKinds(one, other) > 0 && !areTwoPeople(one, other))
}

// Lists of insurers have a row for each policy. Here they become clients, some of whom are known already.
import { toLowerTrimmed } from '@/core/emails'
import { foldAccents } from '@/core/foldText'
import { importSource } from '@/core/leads/leadVocabulary'
import { callerPhoneKey, phoneDigits } from '@/core/phoneNumbers'
import { clientPolicies, policyNumber, samePolicy } from '@/core/policies/policies'
import type { LeadFields, LoadedLead } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import { leadingDateParts } from '@/core/time/readTimes'
import type { Cells } from './findColumns'

export interface ImportedRow {
  /** Its number in the spreadsheet. */
  line: number
  row: Cells
  policy: Policy | null
}

export interface ImportedClient {
  rows: ImportedRow[]
  /** Those that he doesn't have yet. */
  policies: Policy[]
  known?: LoadedLead
}

interface Person extends ImportedClient {
  marks: Set<string>
}

/** Rows with the same name are one client when they share a phone, an e-mail, a NIP or a date of birth as well. */
export function joinRows(rows: readonly ImportedRow[], leads: readonly LoadedLead[]): ImportedClient[] {
  const people = new Map<string, Person[]>()
  const namesakesOf = ({ name }: LeadFields) => {
    const key = foldAccents(name).split(/\s+/).filter(Boolean).sort().join(' ')
    if (!people.has(key)) people.set(key, [])
    return people.get(key)!
  }
  for (const lead of leads) {
    namesakesOf(lead).push({ rows: [], policies: [], known: lead, marks: new Set(marksOf(lead)) })
  }

  const clients = new Set<Person>()
  for (const imported of rows) {
    const { row, policy } = imported
    const namesakes = namesakesOf(row)
    const marks = marksOf(row)
    const same = namesakes.filter((person) =>
      marks.length > 0 ? marks.some((mark) => person.marks.has(mark)) : isRepeat(person, policy),
    )
    const person: Person = same[0] ?? { rows: [], policies: [], marks: new Set() }
    if (!same[0]) namesakes.push(person)
    clients.add(person)
    person.rows.push(imported)
    for (const mark of marks) person.marks.add(mark)
    if (policy && !same.some((one) => holds(one, policy))) person.policies.push(policy)
  }
  return [...clients]
}

function marksOf({
  phone,
  email,
  nip,
  birthdate,
}: Pick<LeadFields, 'phone' | 'email' | 'nip' | 'birthdate'>): string[] {
  const born = leadingDateParts(birthdate?.trim() ?? '')
  return [
    ['phone', callerPhoneKey(phone)],
    ['email', toLowerTrimmed(email)],
    ['nip', phoneDigits(nip)],
    ['born', born ? [born.year, born.month, born.day].join('-') : ''],
  ].flatMap(([kind, mark]) => (mark ? `${kind} ${mark}` : []))
}

/** A row with a name alone joins nobody, but each lead of an earlier import stands for one of them. */
function isRepeat({ known, marks, rows }: Person, policy: Policy | null): boolean {
  if (known?.source !== importSource || marks.size > 0 || rows.length > 0) return false
  return (known.activePolicy?.number ?? '') === (policy?.number ?? '')
}

function holds({ known, policies }: ImportedClient, policy: Policy): boolean {
  const numberOf = (one: Policy) =>
    policyNumber(one)
      .replace(/[\s/-]/g, '')
      .toLowerCase()
  return [...clientPolicies(known), ...policies].some((one) =>
    numberOf(policy) ? numberOf(one) === numberOf(policy) : samePolicy({ ...one, id: undefined }, policy),
  )
}

const notes: readonly string[] = ['needs', 'stickyNote', 'message'] satisfies (keyof Cells)[]

/** All that his rows say of the client himself. */
export function joinedRow(rows: readonly ImportedRow[]): Cells {
  const joined = Object.keys(rows[0].row).map((field) => {
    const values = [...new Set(rows.map(({ row }) => row[field as keyof Cells]).filter(Boolean))]
    return [field, notes.includes(field) ? values.join('\n') : (values[0] ?? '')]
  })
  return Object.fromEntries(joined) as Cells
}

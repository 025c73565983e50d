import { callerPhoneKey, phoneKeys, phoneNumbersIn } from '@/core/contact/phoneNumbers'
import type { LoadedLead } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import type { Cells } from './findColumns'

/** Insurers whose policies another has by now, with what a list calls him: "axa|uniqa". */
export type TakenOver = ReadonlySet<string>

export interface ImportedRow {
  /** Its number in the spreadsheet. */
  line: number
  row: Cells
  policy: Policy | null
  /** All that stands in it, also under headings that nobody knows. */
  cells: string
  /** What told whose it is, where his name and something else did not. */
  foundBy?: 'otherName' | 'nameAlone'
  /** Its policy stands on somebody else's card. */
  isOfOther?: boolean
  /** Its premium counts with somebody else who has the same policy. */
  isPaidByOther?: boolean
  /** What the whole list tells of insurers that have merged. */
  takenOver?: TakenOver
}

export interface ImportedClient {
  rows: ImportedRow[]
  known?: LoadedLead
  /** The policies on further cards of his. */
  elsewhere: Policy[]
  /** He is new, and one of the agent's clients has his name. */
  hasNamesake: boolean
}

const notes: readonly string[] = ['needs', 'stickyNote', 'message'] satisfies (keyof Cells)[]

/** All that his rows say of the client himself. */
export function joinedRow(rows: readonly ImportedRow[]): Cells {
  const entries = Object.keys(rows[0].row).map((field) => {
    const values = [...new Set(rows.map(({ row }) => row[field as keyof Cells]).filter(Boolean))]
    return [field, notes.includes(field) ? values.join('\n') : (values[0] ?? '')]
  })
  const joined = Object.fromEntries(entries) as Cells
  return { ...joined, phone: withFurtherPhones(joined.phone, rows) }
}

/** A row may only add to a number that it knows itself. */
export function withFurtherPhones(stored: string, rows: readonly ImportedRow[]): string {
  const known = phoneKeys(stored)
  const phones = [stored]
  for (const { row } of rows) {
    if (!phoneKeys(row.phone).some((key) => known.includes(key))) continue
    for (const phone of phoneNumbersIn(row.phone)) {
      const key = callerPhoneKey(phone)
      if (known.includes(key)) continue
      phones.push(phone)
      known.push(key)
    }
  }
  return phones.join(', ')
}

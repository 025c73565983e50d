// Whole lists of employees: pasted from a sheet or a message, or imported from a file that follows our template.
import { newMember } from '@/core/policies/policies'
import type { PolicyMember } from '@/core/records/policy'
import { normalizeDateInput } from '@/core/time/readTimes'

const byteOrderMark = '\uFEFF'
const separator = ';'

const template = [
  ['Imię i Nazwisko', 'Pakiet', 'Data Urodzenia (RRRR-MM-DD)', 'Uwagi'],
  ['Jan Kowalski', 'Rozszerzony VIP', '1985-06-15', 'Opcja dodatkowa NNW'],
]

export const membersTemplate = byteOrderMark + template.map((cells) => cells.join(separator)).join('\n')

function cellsOf(line: string, separators: string | RegExp): string[] {
  return line.split(separators).map((cell) => cell.replace(/^"|"$/g, '').trim())
}

/** The columns of the template. The first line is its header, whatever it holds. */
export function membersOfCsv(text: string, defaultRelation: string): PolicyMember[] {
  return text
    .split(/\r?\n/)
    .slice(1)
    .map((line) => cellsOf(line, separator))
    .filter(([name]) => name)
    .map(([name, relation, birthdate, notes]) =>
      newMember(name, relation || defaultRelation, normalizeDateInput(birthdate), notes),
    )
}

/** One person a line: name, package and notes in this order, and the date of birth anywhere among them. */
export function parseMemberList(text: string, defaultRelation: string): PolicyMember[] {
  const members = text
    .split(/\r?\n/)
    .map((line) => memberOf(cellsOf(line, /[;\t]/).filter(Boolean), defaultRelation))
    .filter(({ name }) => name)
  const [first, ...others] = members
  const isHeader = others.length > 0 && !first.birthdate && others.every(({ birthdate }) => birthdate)
  return isHeader ? others : members
}

function memberOf(cells: string[], defaultRelation: string): PolicyMember {
  const birthPlace = cells.findIndex((cell) => birthdateIn(cell))
  const [name, relation, ...notes] = cells.filter((_, place) => place !== birthPlace)
  return newMember(name, relation || defaultRelation, birthdateIn(cells[birthPlace]), notes.join(', '))
}

function birthdateIn(cell: string | undefined): string {
  const day = normalizeDateInput(cell)
  return /^\d{4}-\d{2}-\d{2}$/.test(day) ? day : ''
}

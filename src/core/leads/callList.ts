// The planner writes into a calendar entry whom to call back.
import { translate } from '../texts/text'

interface Called {
  name?: string
  phone?: string
}

export function callLine({ name, phone }: Called): string {
  return `• ${name || translate('sek.SmartPlannerModal.bezNazwy')} – ${phone || translate('sek.SmartPlannerModal.brakTelefonu')}`
}

/** The line that is certainly his. He may have another number since, or a namesake in the same list. */
export function lineOfCall(called: Called, notes = ''): string | undefined {
  const { name, phone } = called
  const lines = notes.split('\n').filter((line) => line.startsWith('• '))
  const named = lines.filter((line) => name && line.startsWith(`• ${name} –`))
  return (
    lines.find((line) => line === callLine(called)) ??
    named.find((line) => phone && line.includes(phone)) ??
    (named.length === 1 ? named[0] : undefined)
  )
}

/** Whatever else stands in the notes stays. Of somebody known by his id alone nobody can say which call is his: all go. */
export function withoutCallTo({ name, phone }: Called, notes = ''): string {
  const isHis = (line: string) =>
    (!name && !phone && line.startsWith('• ')) ||
    (name && line.startsWith(`• ${name} –`)) ||
    (phone && line.includes(phone))
  return notes
    .split('\n')
    .filter((line) => !isHis(line))
    .join('\n')
}

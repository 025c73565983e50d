// The planner writes into a calendar entry whom to call back.
import { translate } from '../texts/text'

interface Called {
  name?: string
  phone?: string
}

export function callLine({ name, phone }: Called): string {
  return `• ${name || translate('sek.SmartPlannerModal.bezNazwy')} – ${phone || translate('sek.SmartPlannerModal.brakTelefonu')}`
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

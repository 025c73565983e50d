import { poprawnyEmail } from '@/core/contact/emails'

interface DateTime {
  date: string
  time: string
}

export const emptyDateTime: DateTime = { date: '', time: '' }
export const emptyContact = { name: '', email: '' }
/** A row left empty asks nobody. Whoever is named must have an address, or the invitation reaches nobody. */
export function lacksAddress({ name, email }: typeof emptyContact): boolean {
  return `${name}${email}`.trim() !== '' && !poprawnyEmail(email.trim())
}

export const fewestOptions = 2
export const mostOptions = 4

/** A free hour fills the first row that lacks something, else a new one, as long as there is room. */
export function withFreeWindow(options: readonly DateTime[], free: DateTime): DateTime[] {
  const place = options.findIndex(({ date, time }) => !date || !time)
  if (place >= 0) return options.with(place, free)
  return options.length < mostOptions ? [...options, free] : [...options]
}

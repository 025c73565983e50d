import { monthStart } from '@/core/time/periods'
import { intlLocale } from '@/core/texts/text'

export function monthLabel(date: Date): string {
  return date.toLocaleDateString(intlLocale(), { month: 'long', year: 'numeric' })
}

export function factCaption({ text, when }: { text: string; when: string }): string {
  return when ? `${text} · ${monthLabel(monthStart(when))}` : text
}

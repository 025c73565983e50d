import { dateFormat } from '@/core/texts/intlFormats'
import type { PersonalNote } from '@/core/records/calendar'

const longDay = dateFormat({ dateStyle: 'full' })
const timeOfDay = dateFormat({ timeStyle: 'medium' })

/** "środa, 4 marca 2026", as the prompts want it in every language of the interface. */
export function longPolishDate(now: Date): string {
  return longDay().format(now)
}

function noteAnalysisPrefix(now = new Date()): string {
  return `(Dziś jest: ${longPolishDate(now)}, godzina ${timeOfDay().format(now)}). `
}

export function canBeAnalysed({ title, content, items }: PersonalNote): boolean {
  return Boolean(title?.trim() || content?.trim() || items?.length)
}

/** The note as the AI reads it when it looks for dates. */
export function noteAnalysisText({ title, content, isChecklist, items }: PersonalNote, now = new Date()): string {
  const texts = isChecklist ? (items ?? []).map((item) => item.text) : [title, content]
  return noteAnalysisPrefix(now) + texts.join('. ')
}

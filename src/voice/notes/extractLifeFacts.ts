import { parseAiJson, withoutHiddenWords } from '@/core/ai/aiText'
import { frazaWystepuje } from '@/core/ai/phraseMatch'
import { inLatinLetters } from '@/core/texts/latinLetters'
import { isNameHeard, nameTokenMatchScore, nameTokens } from '@/core/leads/leadNames'
import type { LeadFields } from '@/core/records/lead'
import { currentLanguage, intlLocale } from '@/core/texts/text'
import { type Fields, fieldsOf, listOf, textOf } from '../answerValues'
import { askNoteAi } from '../askNoteAi'
import { changesFacts, isTermOnly } from './noteText'
import { lifeFactsPrompt } from '../prompts/lifeFactsPrompt'

export const shortestFactNote = 25

/**
 * The new facts about the client's life that the note bears out, as the model gave them: `mergeLifeFacts` brings them
 * into form.
 */
export async function extractLifeFacts(
  note: string | null | undefined,
  knownLabels: readonly unknown[] = [],
  today = '',
  lead?: LeadFields,
): Promise<unknown[]> {
  if (!note || note.trim().length < shortestFactNote) return []
  const answer = await askNoteAi(lifeFactsPrompt(note, knownLabels, today), {
    json: true,
    temperature: 0,
    about: lead && [lead],
  })
  const facts = answer ? listOf(fieldsOf(parseAiJson(withoutHiddenWords(answer))).facts) : []
  return facts.map(fieldsOf).flatMap((fact) => saidIn(note, fact) ?? [])
}

/** The fact without the figures and the month that its quote contradicts; null when the note does not say it. */
function saidIn(note: string, { quote, ...fact }: Fields): Fields | null {
  const [latinNote, said, label, name] = [note, quote, fact.label, fact.name].map((text) =>
    inLatinLetters(textOf(text)),
  )
  const isNamed = nameTokens(name).length === 0 || isNameHeard(name, latinNote)
  // A label such as "Córka Zosia" holds names too, and "(Urząd Miasta)" is said in another case.
  const namesInLabel = label
    .split(/\s+/)
    .slice(1)
    .filter((word) => /^\P{L}*\p{Lu}/u.test(word))
  const heard = nameTokens(latinNote)
  const isHeard = (word: string) => heard.some((token) => nameTokenMatchScore(token, word) > 0)
  if (
    !frazaWystepuje(said, latinNote) ||
    isTermOnly(said) ||
    !isNamed ||
    !namesInLabel.flatMap(nameTokens).every(isHeard)
  )
    return null
  if (changesFacts(label, said)) return null
  const isBorneOut = ([field, value]: [string, unknown]) => {
    if (field === 'when') return !changesFacts(monthName(textOf(value)), textOf(quote))
    return (
      !['age', 'birthYear', 'count'].includes(field) ||
      (holdsNumber(note) && !changesFacts(textOf(value), textOf(quote)))
    )
  }
  return Object.fromEntries(Object.entries(fact).filter(isBorneOut))
}

const numberWords =
  /(?<!\p{L})(?:jed[en]|roczn|półto|pół ?rocz|dw[aóou]|dwie|trzy|trze|troj|trój|czte|czwo|pię[cć]|szes|sześ|sied|osie|ośm|dzie[wsś]i|bliźn)/iu

/** Whoever writes another language than Polish may have put it into words that are not known here. */
function holdsNumber(note: string): boolean {
  return /\d/.test(note) || numberWords.test(note) || currentLanguage() !== 'pl'
}

/** In Polish and in the person's own language. */
function monthName(month: string): string {
  const day = new Date(`${month}-01T12:00`)
  const names = ['pl-PL', intlLocale()].map((locale) => day.toLocaleDateString(locale, { month: 'long' }))
  return Number.isNaN(day.getTime()) ? '' : names.join(' ')
}

import { leadStatuses } from '@/core/leads/leadVocabulary'

/** "Brak kontaktu" comes first, since it holds the word "Kontakt". */
export const spokenStatuses = ['Brak kontaktu', ...leadStatuses]

/** The stored status that the words mean: "obsłudze" is enough for "W obsłudze". */
export function spokenStatus(words = ''): string | undefined {
  const wanted = words.trim()
  if (!wanted) return undefined
  return (
    spokenStatuses.find((status) => status.toLowerCase() === wanted.toLowerCase()) ??
    spokenStatuses.find((status) => holds(status, wanted) || holds(wanted, status))
  )
}

/** From the start of a word only: "zainteresowany" is not "Niezainteresowany". */
function holds(text: string, part: string): boolean {
  return ` ${text}`.toLowerCase().includes(` ${part}`.toLowerCase())
}

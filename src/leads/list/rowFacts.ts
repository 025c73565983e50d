// What a row says about its lead beyond the stored fields.
import { msPerDay } from '@/core/time/days'
import { withShownMoney } from '@/core/amounts/formatAmounts'
import { withoutPremium } from '../hideAmounts'
import { lastMeaningfulEntry, newestEntry, withoutStatusSentence } from '@/core/leads/leadHistory'
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import type { HistoryEntry, LoadedLead } from '@/core/records/lead'

const longestHint = 20

/** When the client likes to be called, cut from the start of his message: "po pracy", "17:00 wieczorem". */
export function preferredContactHint(said: string | null | undefined): string {
  const message = said ?? ''
  const firstDigit = message.search(/\d/)
  const start =
    firstDigit < 0
      ? message.split(' ', 3).join(' ')
      : message.slice(0, firstDigit).trim() || message.split(/[\s,;]/, 2).join(' ')
  const hint = start.replace(/[,;:\s]+$/, '').trim()
  return hint.length > longestHint ? `${hint.slice(0, longestHint)}...` : hint
}

export function lastNoteOf(lead: LoadedLead, hidesAmounts: boolean): Pick<HistoryEntry, 'type' | 'content'> | null {
  const newest = lead.lastHistoryEntry ?? newestEntry(lead.history)
  const last = newest && lastMeaningfulEntry([newest])
  const entry = last && hidesAmounts ? withoutPremium(last) : last
  const content = withoutStatusSentence(entry?.content ?? '')
    .replace('Notatka: ', '')
    .replace('Rozmowa: ', '')
  return entry && content ? { type: entry.type, content: withShownMoney(content) } : null
}

const warmWords =
  /polisa|kupuje|zainteresowany|spotkanie odbyło|umowa|sukces|dziękuję|(?<!\p{L})tak(?!\p{L})|chce|podpisał|dobra rozmowa|sprzedano|sprzedaż|konwersja|zakup|oferta przyjęta/iu
const coldWords =
  /nie odbiera|brak kontaktu|nie jest zainteresowany|niezainteresowany|odmowa|anulował|rezygnacja|za drogo|nie chce|rozłączył/i

const statusWarmth = new Map([
  [statusSprzedana, 30],
  ['Spotkanie odbyte', 20],
  ['Umówiony', 15],
  ['W obsłudze', 10],
  ['Kontakt', 5],
  ['Brak kontaktu', -10],
  ['Niezainteresowany', -15],
])

/** From 1, cold, to 3, hot. */
export function relationshipTemperature({ history, status }: LoadedLead, now = new Date()): 1 | 2 | 3 {
  const entries = history.filter(({ deleted, content }) => !deleted && content)
  const recent = entries.filter(({ date }) => now.getTime() - Date.parse(date) <= 30 * msPerDay).length
  const saying = (words: RegExp) => entries.filter(({ content }) => words.test(content)).length
  const score =
    Math.min(5 * recent, 25) + 10 * saying(warmWords) - 8 * saying(coldWords) + (statusWarmth.get(status) ?? 0)
  if (score >= 25) return 3
  return score >= 8 ? 2 : 1
}

import { meetingTypeLabel } from '../leads/leadVocabulary'
import type { CalendarItem } from '../records/calendar'
import { translate } from '../texts/text'

/** What a reminder is about. */
export type Reminded = Pick<CalendarItem, 'isGlobalEvent' | 'leadName' | 'topic' | 'notes'>

/** A reminder reads the same from the open page and from the server. `when`: minutes ahead, or a time in words. */
export function reminderTexts(item: Reminded, when: number | string, t = translate) {
  const inMinutes = Number(when) > 0 ? 'sek.App.minPrzedTerminem' : 'sek.App.terminTeraz'
  const czas = typeof when === 'string' ? when : t(inMinutes, { n: when })
  // An entry's kind, and whose invitation it is, say less than what was written into it.
  const { leadName, topic } = item.isGlobalEvent ? { leadName: '', topic: item.notes || item.topic } : item
  return {
    title: t(item.isGlobalEvent ? 'sek.App.powiadomieniePrywatne' : 'sek.App.powiadomienieTermin', { czas }),
    body: `${leadName || t('sek.App.zadanie')}: ${topic ? meetingTypeLabel(topic, t) : t('sek.App.brakTematu')}`,
  }
}

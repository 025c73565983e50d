import type { CalendarItem } from '../records/calendar'
import { translate } from '../text'

/** What a reminder is about. */
export type Reminded = Pick<CalendarItem, 'isGlobalEvent' | 'leadName' | 'topic'>

/** A reminder reads the same from the open page and from the server. */
export function reminderTexts(item: Reminded, minutesAhead: number, t = translate) {
  const czas = minutesAhead > 0 ? t('sek.App.minPrzedTerminem', { n: minutesAhead }) : t('sek.App.terminTeraz')
  return {
    title: t(item.isGlobalEvent ? 'sek.App.powiadomieniePrywatne' : 'sek.App.powiadomienieTermin', { czas }),
    body: `${item.leadName || t('sek.App.zadanie')}: ${item.topic || t('sek.App.brakTematu')}`,
  }
}

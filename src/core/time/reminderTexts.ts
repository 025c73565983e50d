import type { CalendarItem } from '../records/calendar'
import { section } from '../text'

const text = section('sek.App')

/** A reminder reads the same from the open page and from the server. */
export function reminderTexts(item: Pick<CalendarItem, 'isGlobalEvent' | 'leadName' | 'topic'>, minutesAhead: number) {
  const czas = minutesAhead > 0 ? text('minPrzedTerminem', { n: minutesAhead }) : text('terminTeraz')
  return {
    title: item.isGlobalEvent ? text('powiadomieniePrywatne', { czas }) : text('powiadomienieTermin', { czas }),
    body: `${item.leadName || text('zadanie')}: ${item.topic || text('brakTematu')}`,
  }
}

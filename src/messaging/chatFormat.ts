/*
 * Turns a message's time into the short texts a chat shows: an hour, or a day as today, yesterday
 * or a full date. Both functions give an empty string when no time can be read.
 */
import { addDaysIso } from '@/core/time/days'
import { formatDateDMY } from '@/core/time/formatDates'
import { odczytajCzasMs } from '@/core/time/readTimes'
import { translate } from '@/core/texts/text'
import { localDateKey } from '@/core/time/today'

const clock = new Intl.DateTimeFormat('pl-PL', { hour: '2-digit', minute: '2-digit' })

/** By the device's clock; empty while the server has not confirmed the message. */
export function formatChatTime(time: unknown): string {
  const ms = odczytajCzasMs(time)
  return ms === null ? '' : clock.format(ms)
}

export function chatDayLabel(time: unknown, now = new Date()): string {
  const ms = odczytajCzasMs(time)
  if (ms === null) return ''
  const day = localDateKey(new Date(ms))
  const today = localDateKey(now)
  if (day === today) return translate('sek.Messenger.dzisiaj')
  // Yesterday is worked out on the date key, not by taking 24 hours off, so a message from 23:50
  // is already yesterday's at 00:10.
  return day === addDaysIso(today, -1) ? translate('sek.Messenger.wczoraj') : formatDateDMY(ms)
}

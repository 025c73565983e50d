import { intlLocale } from '@/core/texts/text'
import { odczytajCzasMs } from '@/core/time/readTimes'
import { dateFormat } from '@/core/texts/intlFormats'

const dayAndTime = dateFormat({ day: 'numeric', month: 'short', hour: '2-digit', minute: '2-digit' })

/** "27 gru, 14:05", or nothing without a time. */
export function czasWniosku(time: unknown): string {
  const ms = odczytajCzasMs(time)
  return ms === null ? '' : dayAndTime(intlLocale()).format(ms)
}

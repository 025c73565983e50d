/*
 * Words dates for the calendar in the language passed with each call.
 */
import { dateFormat } from '@/core/texts/intlFormats'
import { type LanguageCode, languageOf } from '@/core/texts/languages'
import { capitalizeFirst } from '@/core/texts/textTools'

/**
 * Keeps the options and looks up the locale per call, so a changed language shows at the next
 * render.
 */
function label(options: Intl.DateTimeFormatOptions) {
  const format = dateFormat(options)
  return (date: Date, language: LanguageCode) => format(languageOf(language).locale).format(date)
}

const monthAndYear = label({ month: 'long', year: 'numeric' })

/**
 * Some languages, Polish among them, write months in lower case, which looks wrong at the start of
 * a title.
 */
export const monthTitle = (date: Date, language: LanguageCode) => capitalizeFirst(monthAndYear(date, language))
export const shortWeekday = label({ weekday: 'short' })
export const longWeekday = label({ weekday: 'long' })

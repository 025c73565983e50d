/*
 * Supplies two pieces that several voice prompts share: the current moment in words, and the
 * language rule under a heading that stresses it.
 */
import { aiLanguageRule } from '@/core/ai/aiText'
import { weekdayName } from '@/core/time/formatDates'
import { minutesToTime } from '@/core/time/timeOfDay'
import { localDateKey } from '@/core/time/today'

/** "2026-03-04 (środa), godzina 09:05", by the device's clock. */
export function momentForPrompt(now: Date): string {
  // Minutes since midnight: 09:05 gives 9 * 60 + 5 = 545.
  const time = minutesToTime(now.getHours() * 60 + now.getMinutes())
  return `${localDateKey(now)} (${weekdayName(now.getDay()).toLowerCase()}), godzina ${time}`
}

export function languageOverride(): string {
  return `⚠️ LANGUAGE OVERRIDE — CRITICAL: ${aiLanguageRule()}`
}

import type { Tone } from '@/ui/tones'
import { kpiTargets } from './reportFigures'

const bandOf = (value: number, { good, avg }: { good: number; avg: number }): Tone => {
  if (value >= good) return 'success'
  return value >= avg ? 'warning' : 'danger'
}

export const contactTone = (percent: number) => bandOf(percent, kpiTargets.kontaktowalnosc)

export const conversionTone = (percent: number) => bandOf(percent, kpiTargets.konwersja)

/** Lower is better for these two. */
export function cycleTone(days: number): Tone {
  if (days <= kpiTargets.saleCycle.good) return 'success'
  return days <= 21 ? 'warning' : 'danger'
}

export function missedTone(percent: number): Tone {
  if (percent <= kpiTargets.noShow.good) return 'success'
  return percent <= 40 ? 'warning' : 'danger'
}

import { toneColor } from '../tones'

const chartColorCount = 8

/** The colour of the series at this place, from 0. */
export function chartColor(place: number): string {
  return `var(--color-chart-${(place % chartColorCount) + 1})`
}

export function paleColor(color: string): string {
  return `color-mix(in srgb, ${color} 28%, transparent)`
}

/** The colour of a bar that shows how many percent of a goal are reached. */
export function kolorRealizacjiCelu(percent: number): string {
  if (percent >= 100) return toneColor('success')
  if (percent >= 75) return toneColor('accent')
  return toneColor(percent >= 50 ? 'warning' : 'danger')
}

/** The colour of a signal's dot. */
export function kolorWagiSygnalu(weight: string): string {
  if (weight === 'wysoka') return toneColor('danger')
  return toneColor(weight === 'srednia' ? 'warning' : 'neutral')
}

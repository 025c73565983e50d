import type { Rozmowa1na1 } from '@/core/records/team'
import { odczytajCzasMs } from '@/core/time/readTimes'

type Talk = Pick<Rozmowa1na1, 'status' | 'termin'>

export function byTime(one: Pick<Talk, 'termin'>, other: Pick<Talk, 'termin'>): number {
  return (odczytajCzasMs(one.termin) ?? 0) - (odczytajCzasMs(other.termin) ?? 0)
}

/** The planned one that comes first. */
export function nextTalk<T extends Talk>(talks: readonly T[]): T | undefined {
  return talks.filter(({ status }) => status === 'zaplanowana').sort(byTime)[0]
}

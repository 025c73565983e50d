import type { Nieobecnosc } from '../records/team'
import { dataIsoZTekstu } from '../time/readTimes'

/** What a manager has typed on somebody's card. Of a single day often only the first field is filled in, or put right. */
export function daysOff({ od, do: end }: Pick<Nieobecnosc, 'od' | 'do'>): { from: string; to: string } {
  const [from, to] = [dataIsoZTekstu(od), dataIsoZTekstu(end)]
  return { from, to: to < from ? from : to }
}

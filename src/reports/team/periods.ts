// The stretches of time that a month's results look at.
import { endsSoonDays } from '@/core/policies/renewals'
import { msPerDay } from '@/core/time/days'
import { poczatekDnia, poczatekTygodnia, zakresMiesiaca } from '@/core/time/periods'

export interface Okres {
  od: number
  do: number
}

export interface ResultPeriods {
  teraz: number
  biezacy: boolean
  /** The whole month, and the part of it that has passed. */
  miesiac: Okres
  doTeraz: Okres
  poprzedni: Okres
  poprzedniDoDnia: Okres
  rok: Okres
  odnowienia: Okres
  tydzien: Okres
  lejekOd: number
  godzinyOd: number
  dzialaniaOd: number
}

export function isWithin(ms: number | null, { od, do: end }: Okres): ms is number {
  return ms !== null && ms >= od && ms <= end
}

/** The month before, up to the same day. A shorter month ends earlier. */
export function sameDays(previous: Okres, cutOff: number): Okres {
  const day = new Date(cutOff).getDate()
  const from = new Date(previous.od)
  const endOfDay = new Date(from.getFullYear(), from.getMonth(), day + 1).getTime() - 1
  return { od: previous.od, do: Math.min(endOfDay, previous.do) }
}

export function resultPeriods(teraz: number, przesuniecie: number): ResultPeriods {
  const biezacy = przesuniecie === 0
  const miesiac = zakresMiesiaca(teraz, przesuniecie)
  const cutOff = biezacy ? teraz : miesiac.do
  const poprzedni = zakresMiesiaca(teraz, przesuniecie - 1)
  return {
    teraz,
    biezacy,
    miesiac,
    doTeraz: { od: miesiac.od, do: cutOff },
    poprzedni,
    poprzedniDoDnia: sameDays(poprzedni, cutOff),
    rok: { od: zakresMiesiaca(teraz, przesuniecie - 11).od, do: miesiac.do },
    odnowienia: { od: teraz, do: teraz + endsSoonDays * msPerDay },
    tydzien: { od: poczatekTygodnia(teraz), do: teraz },
    lejekOd: teraz - 90 * msPerDay,
    godzinyOd: teraz - 28 * msPerDay,
    dzialaniaOd: teraz - 30 * msPerDay,
  }
}

/** From where on a month's results need the logged calls. */
export function callsNeededFrom(teraz: number, przesuniecie: number): number {
  return Math.min(zakresMiesiaca(teraz, przesuniecie).od, poczatekDnia(teraz - 28 * msPerDay))
}

/*
 * Answers three questions about an agent's record: which permissions or insurance run out, which
 * absence covers a moment, and how many training hours fall in a year. The functions share no
 * state, take a missing record as an empty one and pass over dates that cannot be read.
 */
import { daysOff } from '@/core/people/daysOff'
import { section } from '@/core/texts/text'
import { oczyscTekst } from '@/core/texts/textTools'
import type { UprawnieniaAgenta } from '@/core/records/team'
import { msPerDay } from '@/core/time/days'
import { koniecDnia, odczytajCzasMs, parsujDate } from '@/core/time/readTimes'
import { localDateKey } from '@/core/time/today'

const text = section('sek.zespol')

export interface AlertUprawnien {
  /** Whole days that are left; negative once expired. */
  dni: number
  tytul: string
  opis: string
}

/**
 * Thirty days left already give an alert, thirty-one do not.
 */
const warnedDays = 30

/**
 * Rounding down puts the border at the end itself: twelve hours before it give 0, still valid, and
 * one hour after it gives -1, expired.
 */
function daysLeft(date: string | undefined, now: number): number | null {
  const end = koniecDnia(date)
  return end === null ? null : Math.floor((end - now) / msPerDay)
}

/** Permissions of insurers and the agent's own insurance that have expired or soon will, the oldest first. */
export function alertyUprawnien(
  licences: Pick<UprawnieniaAgenta, 'pelnomocnictwa' | 'ocDo'> | null | undefined,
  now = Date.now(),
): AlertUprawnien[] {
  const alerts: AlertUprawnien[] = []
  // The wording is chosen only once the days are known, since an expired date is told differently
  // from a coming one.
  const add = (date: string | undefined, wording: (dni: number) => Omit<AlertUprawnien, 'dni'>) => {
    const dni = daysLeft(date, now)
    if (dni !== null && dni <= warnedDays) alerts.push({ dni, ...wording(dni) })
  }

  for (const { towarzystwo, do: end } of licences?.pelnomocnictwa ?? []) {
    add(end, (dni) => ({
      tytul: oczyscTekst(
        dni < 0 ? text('pelnWygaslo', { tow: towarzystwo }) : text('pelnWygasa', { tow: towarzystwo, n: dni }),
      ),
      opis: text('pelnOpis'),
    }))
  }
  add(licences?.ocDo, (dni) => ({
    tytul: dni < 0 ? text('ocWygaslo') : text('ocWygasa', { n: dni }),
    opis: text('ocOpis'),
  }))
  return alerts.sort((one, other) => one.dni - other.dni)
}

/** The absence that covers this moment, whole days included. */
export function nieobecnoscW(licences: Pick<UprawnieniaAgenta, 'nieobecnosci'> | null | undefined, now = Date.now()) {
  const today = localDateKey(now)
  const absence = licences?.nieobecnosci?.find((entry) => {
    const { from, to } = daysOff(entry)
    // The dates are compared as texts, both ends included. An absence without a start matches
    // nothing, and of several that overlap the first in the list is taken.
    return from && from <= today && today <= to
  })
  return absence
    ? { do: daysOff(absence).to, powod: absence.powod || 'urlop', zastepstwo: absence.zastepstwo || '' }
    : null
}

/** Of that calendar year. */
export function godzinySzkolen(
  licences: Pick<UprawnieniaAgenta, 'szkolenia'> | null | undefined,
  year: number,
): number {
  return (licences?.szkolenia ?? []).reduce((sum, { data, godziny }) => {
    const ms = odczytajCzasMs(parsujDate(data))
    // Missing, zero or negative hours add nothing. The year is that of the local calendar.
    return ms !== null && new Date(ms).getFullYear() === year && godziny > 0 ? sum + godziny : sum
  }, 0)
}

import { expect, test } from 'vitest'
import type { Absence } from '@/core/records/office'
import { findAbsenceOn } from './agendas'

test("whoever is away herself is named as nobody's stand-in, until she is back", () => {
  const holiday = { userUid: 'jan', userEmail: 'jan@biuro.pl', from: '2026-07-01', to: '2026-07-14' }
  const absences = [
    { ...holiday, substituteUid: 'ewa', substituteName: 'Ewa' },
    { userUid: 'ewa', userEmail: 'ewa@biuro.pl', from: '2026-07-03', to: '2026-07-04' },
  ] as Absence[]
  const days = ['2026-07-02', '2026-07-03', '2026-07-05', '2026-07-15']
  const standIns = days.map((day) => findAbsenceOn(absences, 'jan@biuro.pl', day)?.substituteName)
  expect(standIns).toEqual(['Ewa', '', 'Ewa', undefined])
})

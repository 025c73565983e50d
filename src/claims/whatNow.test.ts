import { expect, test } from 'vitest'
import { nowaSprawa } from '@/core/claims/caseRecord'
import { whatNow } from './whatNow'

const claim = {
  id: 'c',
  ...nowaSprawa(
    { user: { uid: 'ewa', email: 'ewa@biuro.pl' } },
    { id: 'jan' },
    { rodzaj: 'komunikacja', dataZdarzenia: '2026-03-02', dataZgloszeniaTU: '2026-03-02' },
    Date.parse('2026-03-02'),
  ),
  przewodnik: [],
  braki: [],
}

test('the nearest deadline is told as of today, and where the claim came without its details, as it was stored', () => {
  expect([whatNow(claim, '2026-03-02'), whatNow(claim, '2026-03-20')]).toEqual([
    'Czekamy na towarzystwo. Najbliższy termin: 2026-03-09.',
    'Czekamy na towarzystwo. Najbliższy termin: 2026-04-01.',
  ])
  expect(whatNow({ ...claim, przewodnik: undefined }, '2026-03-20')).toBe(
    'Następny krok z przewodnika czeka na odhaczenie.',
  )
})

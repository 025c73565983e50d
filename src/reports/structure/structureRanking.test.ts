/*
 * Runs the ranking, the sums, the signals and the export over one shared set of four offices: two
 * without clients, one with two sales and a goal, one that failed to load. The results come from
 * the real team calculation, so the expected numbers also depend on how that dates sales and
 * compares months.
 */
import { expect, test } from 'vitest'
import type { Lead } from '@/core/records/lead'
import { obliczWynikiZespolu } from '../team/teamResults'
import { rankingCsv, wykryjSygnalyBiur, zbudujRankingBiur, zsumujStrukture } from './structureRanking'

const teraz = Date.parse('2026-03-18T12:00')

/**
 * The keys of `sales` are the times of sale, the values their premiums. The one agent shares the
 * id of his office.
 */
function office(orgId: string, nazwa: string, sales: Record<string, number>, celBiura: number | null = null) {
  const karty = Object.entries(sales).map(([soldAt, premium], place): Lead => ({
    ...{ id: `${orgId}${place}`, orgId, agentUid: orgId, createdAt: '2026-01-01', soldAt },
    ...{ status: 'Polisa sprzedana', activePolicy: { premium } },
    history: [{ id: 'h', date: '2026-03-10T12:00', type: 'note', content: '' }],
  }))
  const ludzie = [{ id: orgId, email: `${orgId}@x.pl`, name: orgId, role: 'Doradca', orgId }]
  return { orgId, nazwa, wynik: obliczWynikiZespolu({ karty, ludzie, orgId, teraz }), celBiura, blad: false }
}

const offices = [
  office('a', 'Łódź', {}),
  office('b', 'Lublin', {}),
  office('c', '=Biuro "Nowe"', { '2026-03-02T10:00': 699, '2026-02-02T10:00': 1000 }, 1000),
  { orgId: 'd', nazwa: '', wynik: null, celBiura: null, blad: true },
]

test('offices are ranked by premium and then in Polish order; one that failed to load keeps its place', () => {
  const ranking = zbudujRankingBiur(offices)
  expect(ranking.map(({ nazwa }) => nazwa)).toEqual(['=Biuro "Nowe"', 'd', 'Lublin', 'Łódź'])
  // (699 - 1000) / 1000 is -30.1%, rounded to -30, and 699 of a goal of 1000 is 69.9%, rounded to
  // 70.
  expect(ranking[0]).toMatchObject({ poprzednia: 1000, zmianaProc: -30, procentCelu: 70 })
  expect(zsumujStrukture(ranking)).toMatchObject({ biura: 4, skladka: 699, cel: 1000, agenci: 3, zmianaProc: -30 })
})

test('signals point at quiet offices, falling premiums and missing goals', () => {
  // The last note of `c` is eight days old, and its 699 lies just below 70% of the 1000 before.
  const signals = wykryjSygnalyBiur({ biura: offices, teraz })
  expect(signals.map(({ orgId, typ, waga }) => [orgId, typ, waga])).toEqual([
    ['c', 'aktywnosc', 'wysoka'],
    ['c', 'spadek', 'wysoka'],
    ['a', 'cel', 'niska'],
    ['b', 'cel', 'niska'],
  ])
})

test('the file names no formula and keeps negative numbers', () => {
  const ranking = zbudujRankingBiur(offices)
  const lines = rankingCsv(ranking, zsumujStrukture(ranking)).split('\r\n')
  // The column names, four offices and the sums.
  expect(lines).toHaveLength(6)
  expect(lines[1]).toBe(`"'=Biuro ""Nowe""";"699";"1";"0";"0";"1";"0";"1000";"70";"1000";"-30"`)
})

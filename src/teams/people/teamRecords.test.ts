import { expect, test } from 'vitest'
import type { PodsumowanieTygodnia, Rozmowa1na1 } from '@/core/records/team'
import { pointsFromSummary, pointsThatWait } from './teamRecords'

test('a summary marked for the next talk waits for it, also when newer ones came or the talk was called off', () => {
  const week = (tydzien: string, doRozmowy: boolean) =>
    ({ tydzien, doRozmowy, blokuje: `brak leadów ${tydzien}` }) as PodsumowanieTygodnia
  const [newer, marked] = [week('2026-W20', false), week('2026-W19', true)]
  const agenda = pointsFromSummary(marked, [])
  const talk = (status: Rozmowa1na1['status']) => ({ status, agenda })
  const waits = (...talks: ReturnType<typeof talk>[]) => pointsThatWait([newer, marked], talks)

  expect(waits()).toEqual([expect.stringContaining('brak leadów 2026-W19')])
  expect(waits(talk('odwolana'))).toHaveLength(1)
  expect(waits(talk('odbyta'))).toEqual([])
})

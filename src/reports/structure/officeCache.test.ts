/*
 * Checks that revising a remembered office keeps the time of its load, and that data with a failed
 * read are not handed out.
 */
import { expect, test } from 'vitest'
import { minutaMs } from '@/core/time/days'
import { type DaneBiura, freshOfficeData, rememberOfficeData, reviseOfficeData } from './officeCache'

const loaded: DaneBiura = {
  ...{ org: null, ludzie: [], karty: [], sprzedazGieldy: [], zdarzenia: [], cele: [] },
  ...{ blad: '', bladTrackera: false, bladCelow: false },
}

test('data stay for ten minutes from their load, however late they were revised', () => {
  const revised = { ...loaded }
  rememberOfficeData('north', loaded, 0)
  reviseOfficeData('north', () => revised)
  expect(freshOfficeData('north', 9 * minutaMs)).toBe(revised)
  // Eleven minutes after the load at 0 the ten-minute limit has passed, although the revision came
  // later.
  expect(freshOfficeData('north', 11 * minutaMs)).toBeNull()
})

test('a failed load is not kept', () => {
  rememberOfficeData('south', { ...loaded, blad: 'unavailable' }, 0)
  expect(freshOfficeData('south', 0)).toBeNull()
})

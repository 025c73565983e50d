import { expect, test } from 'vitest'
import type { HistoryEntry, LeadMeeting } from '@/core/records/lead'
import { spotkaniaWOkresie } from './meetingsInPeriod'

const od = Date.parse('2026-03-01T00:00')
const doMs = Date.parse('2026-03-31T23:59')
const meeting = (fields: Partial<LeadMeeting>) =>
  ({ id: 'm', topic: 'Spotkanie online', date: '2026-03-10', time: '15:00', ...fields }) as LeadMeeting
const met = (history: Partial<HistoryEntry>[], meetings: LeadMeeting[], now = '2026-03-10T12:00') =>
  spotkaniaWOkresie({ history: history as HistoryEntry[], meetings }, od, doMs, Date.parse(now))

test('a meeting falls through only once its hour has passed', () => {
  expect(met([], [meeting({})]).nieodbyte).toBe(false)
  expect(met([], [meeting({})], '2026-03-10T15:01').nieodbyte).toBe(true)
  expect(met([], [meeting({ time: '' })], '2026-03-10T23:00').nieodbyte).toBe(false)
  expect(met([], [meeting({ topic: 'Rozmowa telefoniczna' })], '2026-03-20').nieodbyte).toBe(false)
})

test('a held one counts when it was closed', () => {
  expect(met([], [meeting({ completed: true })]).odbyte).toBe(true)
  expect(met([], [meeting({ completed: true, resolvedAt: '2026-04-01T09:00:00Z' })]).odbyte).toBe(false)
})

test('the history tells of both', () => {
  const date = '2026-03-05T10:00:00Z'
  const both = met([{ date, type: 'note', content: 'Odbyto spotkanie, drugie odwołał' }], [])
  expect(both).toEqual({ odbyte: true, nieodbyte: true })
})

import { expect, test } from 'vitest'
import type { Lead } from '@/core/records/lead'
import { findNearbyLeads, needsGeocodeRetry } from './findNearbyLeads'

const north = (id: string, degrees: number): Lead => ({ id, lat: 52 + degrees, lng: 17 })

test('the neighbours are the other located clients within reach, nearest first', () => {
  const leads = [
    north('self', 0),
    north('b', 0.1),
    north('a', 0.05),
    north('far', 0.2),
    { ...north('gone', 0), deleted: true },
    { id: 'unknown' },
  ]
  const found = findNearbyLeads(leads[0], leads)
  expect(found.map(({ lead, distanceKm }) => `${lead.id} ${distanceKm.toFixed(1)}`)).toEqual(['a 5.6', 'b 11.1'])
})

test.each<[Partial<Lead>, boolean]>([
  [{ geocodeStatus: 'nieznaleziony' }, true],
  [{ geocodeStatus: 'nieznaleziony', address: '' }, false],
  [{ createdAt: '2026-03-20T11:55:00Z' }, false],
  [{ createdAt: '2026-03-20T11:49:00Z' }, true],
  [{ createdAt: '2026-03-20T11:49:00Z', lat: 52, lng: 17 }, false],
])('locating %j has stalled: %s', (fields, hasStalled) => {
  expect(needsGeocodeRetry({ id: 'a', address: 'Polna 1', ...fields }, new Date('2026-03-20T12:00:00Z'))).toBe(
    hasStalled,
  )
})

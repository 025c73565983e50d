import { expect, test } from 'vitest'
import { coverState } from './coverState'

// Half past one on the 15th in Warsaw.
const now = new Date('2026-09-14T23:30:00Z')

test.each([
  ['2026-09-13', 'ended'],
  ['2026-09-14', 'ending'],
  ['2026-10-14T22:00:00Z', 'ending'],
  ['2026-10-15', 'running'],
  ['', 'open-ended'],
])('a cover until "%s" is %s', (endDate, state) => {
  const activePolicy = { endDate }
  expect(coverState({ activePolicy }, activePolicy, now)).toBe(state)
})

test('a renewed one is not ending', () => {
  const [old, renewal] = ['2026-09-20', '2027-09-20'].map((endDate) => ({ policyCategory: 'motor', endDate }))
  expect(coverState({ policies: [old, renewal] }, old, now)).toBe('running')

  const [thisCar, otherCar] = [
    { ...old, vehiclePlate: 'PO 12345' },
    { ...renewal, vehiclePlate: 'PO 777AB' },
  ]
  expect(coverState({ policies: [thisCar, otherCar] }, thisCar, now)).toBe('ending')
  const sameCar = { ...renewal, vehiclePlate: 'po12345' }
  expect(coverState({ policies: [thisCar, sameCar] }, thisCar, now)).toBe('running')
})

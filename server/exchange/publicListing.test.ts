import { expect, test } from 'vitest'
import { namesClient } from './publicListing'

test.each([
  ['Do pani Stępniowej nie, do Stępnia dzwonić po 18', 'Adam Stępień', true],
  ['Dzwonić po 9 marca', 'Anna Marzec', false],
  ['Prosi o telefon do pani marzec', 'Anna Marzec', true],
  ['Ma kota i nowy dom', 'Jan Kot', false],
  ['Kot woli maile', 'Jan Kot', true],
  ['U Kowalskich remont', 'Anna Kowalska', true],
  ['Żona pana Zawadzkiego', 'Ewa Zawadzka', true],
  ['Η κυρία Παπαδοπούλου θέλει τηλέφωνο', 'Ελένη Παπαδοπούλου', true],
])('"%s" names %s: %s', (text, name, isNamed) => {
  expect(namesClient(text, { name })).toBe(isNamed)
})

import { expect, test } from 'vitest'
import type { HardDeadline } from '../records/hardDeadline'
import { mirrorInWords, mirrorTitle } from './deadlineMirrors'

test.each([
  [{ klucz: '', imie: 'Piotr Karp' }, 'Ola Karp (Piotr Karp)'],
  [{ klucz: '', imie: 'Ola Karp' }, 'Ola Karp'],
  // As the card named him when the claim was opened.
  [{ klucz: 'klient', imie: 'Ola Lis' }, 'Ola Karp'],
  [null, 'Ola Karp'],
])('a deadline tells who was hurt: %j', (poszkodowany, named) => {
  const claim = { rodzaj: 'nnw', leadName: 'Ola Karp', poszkodowany } as const
  expect(mirrorTitle(claim, 'przedawnienie')).toBe(`Przedawnienie roszczenia: ${named}`)
})

test.each([
  ['Zgłoszenie roszczenia o świadczenie: Ola Karp', 'zgloszenie_tu', 'Zgłoszenie roszczenia o świadczenie: Ola Karp'],
  [
    'Kfz-Haftpflicht: spätestens 90 Tage: Ola Karp (Piotr Karp)',
    'oc_90',
    'OC komunikacyjne: najpóźniej 90 dni: Ola Karp (Piotr Karp)',
  ],
  ['Termin dotyczył klienta.', 'oc_90', 'Termin dotyczył klienta.'],
])('of "%s" (%s) a Polish reader is told "%s"', (title, szkodaTermin, read) => {
  expect(mirrorInWords({ title, szkodaTermin } as HardDeadline).title).toBe(read)
})

import { expect, test } from 'vitest'
import { mirrorTitle } from './deadlineMirrors'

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

import { expect, test } from 'vitest'
import { typedNip } from './lookupCompany'

const iban = 'PL61 1090 1014 0000 0712 1981 2874'

test.each([
  ['NIP: 525-000-12-46', '525-000-12-46'],
  ['PL 525 000 12 46', '525 000 12 46'],
  ['PL525-000-12-4', 'PL525-000-12-4'],
  ['5250001246', '5250001246'],
  [`Kos sp. z o.o., KRS 0000123456, NIP 525–000–12–46, REGON 010203040, ${iban}`, '525–000–12–46'],
  [`Kos sp. z o.o., tel. 61 800 10 20, 5250001246, ${iban}`, '5250001246'],
  [iban, iban.slice(0, 20)],
])('"%s" in the field of the tax number', (typed, kept) => {
  expect(typedNip(typed)).toBe(kept)
})

import { expect, test } from 'vitest'
import { recipientList } from './recipients'

test.each([
  [' Ewa@Poczta.pl\newa@poczta.pl\nbez adresu\n', ['ewa@poczta.pl']],
  ['"Gajda, Ewa" <Ewa@poczta.pl>; jan@poczta.pl, ola@poczta.pl;', ['ewa@poczta.pl', 'jan@poczta.pl', 'ola@poczta.pl']],
])('the list %j is sent to %j', (text, addresses) => {
  expect(recipientList(text)).toEqual(addresses)
})

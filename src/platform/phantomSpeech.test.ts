import { expect, test } from 'vitest'
import { spokenText } from './phantomSpeech'

test.each([
  ['Napisy stworzone przez społeczność Amara.org', ''],
  ['Dziękuję za uwagę. Subskrybuj nasz kanał!', ''],
  [' Dziękuję za obejrzenie.\n', ''],
  ['... - …', ''],
  ['Thanks for watching!', ''],
  ['Oddzwonić w piątek. Dziękuję za uwagę.', 'Oddzwonić w piątek. Dziękuję za uwagę.'],
  ['Dziękuję za uwagę o składce', 'Dziękuję za uwagę o składce'],
  ['Dziękuję.', 'Dziękuję.'],
  ['Klient ma firmę: napisy na koszulkach', 'Klient ma firmę: napisy na koszulkach'],
])('of "%s" "%s" was said', (heard, said) => {
  expect(spokenText(heard)).toBe(said)
})

import { expect, test } from 'vitest'
import { translate } from '@/core/texts/text'
import { clientRequestDetails, clientRequestTitle } from './clientRequests'

const request = { id: '1', status: 'nowa', kiedy: '2026-01-05' } as const

test.each([
  [{ typ: 'pytanie' }, 'Pytanie: ', ''],
  [
    { typ: 'potrzeba', nazwa: 'Kredyt', tekst: 'Na mieszkanie', pora: 'rano' },
    'Kredyt',
    'Na mieszkanie · rano (8 do 12)',
  ],
  [
    {
      typ: 'szkoda',
      temat: { nazwa: 'Auto' },
      pola: { Marka: 'Skoda', Rok: '' },
      polisa: { towarzystwo: 'PZU', numer: '12' },
    },
    'Klient ma szkodę i prosi o pomoc w zgłoszeniu: Auto',
    'Marka: Skoda · PZU 12',
  ],
] as const)('%j is listed as "%s" with "%s"', (given, title, details) => {
  expect(clientRequestTitle({ ...request, ...given }, translate)).toBe(title)
  expect(clientRequestDetails({ ...request, ...given }, translate)).toBe(details)
})

import { expect, test } from 'vitest'
import { lastSendingDay, readerAt, recipientList, refusedAddresses, type StudioClient } from './recipients'

test.each([
  [' Ewa@Poczta.pl\newa@poczta.pl\nbez adresu\n', ['ewa@poczta.pl']],
  ['"Gajda, Ewa" <Ewa@poczta.pl>; jan@poczta.pl, ola@poczta.pl;', ['ewa@poczta.pl', 'jan@poczta.pl', 'ola@poczta.pl']],
])('the list %j is sent to %j', (text, addresses) => {
  expect(recipientList(text)).toEqual(addresses)
})

test.each<[about: string, clients: Partial<StudioClient>[], greeted: string]>([
  ['nobody we know', [], ''],
  ['a person', [{ name: 'Olena Bondar' }], 'Olena'],
  ['a person written surname first', [{ name: 'Piotrowski Andrzej' }], 'Andrzej'],
  ['a person written in capitals', [{ name: 'PIOTROWSKI ANDRZEJ' }], 'Andrzej'],
  ['a surname that is a first name elsewhere', [{ name: 'WERNER ANNA' }], 'Anna'],
  ['a double name in capitals', [{ name: 'ANNA-MARIA LIS' }], 'Anna-Maria'],
  ['a company', [{ name: 'Cukiernia Pod Lipą', clientType: 'Instytucja' }], ''],
  ['a bakery entered as a person', [{ name: 'Piekarnia Jan Kowalski' }], ''],
  ['a firm known by its legal form', [{ name: 'Kowalski i Syn Sp. z o.o.' }], ''],
  ['a partnership', [{ name: 'Lipowa 7 s.c.' }], ''],
  ['a person with a rare first name', [{ name: 'Apolonia Sklepowska' }], 'Apolonia'],
  ['a rare first name behind its surname', [{ name: 'Kowalska Bogna' }], ''],
  ['a person with a title', [{ name: 'Dr Apolonia Lis' }], 'Apolonia'],
  ['an initial', [{ name: 'J. Kos' }], ''],
  ['a couple on one card', [{ name: 'Jan i Anna Nowak' }], ''],
  ['a town hall', [{ name: 'Urząd Miasta Radom' }], ''],
  ['a family', [{ name: 'Anna Lis' }, { name: 'Zosia Lis' }], ''],
])('the greeting of %s', (_about, clients, greeted) => {
  const known = clients.map((client, index) => ({ id: `k${index}`, email: 'Dom@poczta.pl', ...client }) as StudioClient)
  expect(readerAt('dom@poczta.pl', known)).toEqual({ leadId: known[0]?.id ?? null, recipientName: greeted })
})

const died: Partial<StudioClient> = {
  szkodySkrot: { liczba: 1, otwarte: 1, terminy: [], ostatniaWyplata: '', zmarl: true },
}
const refused = { zgodaKontakt: { zgoda: false, data: '2026-03-01', kto: '', tresc: '' } }

test.each<[who: string, clients: Partial<StudioClient>[], isRefused: boolean]>([
  ['a client who has died', [died], true],
  ['his widow', [{ ...died, ...refused }, {}], false],
  ['his widow who has refused', [died, refused], true],
  ['a couple of whom one has refused', [refused, {}], true],
])('whether a campaign spares %s', (_who, clients, isRefused) => {
  const known = clients.map((client, index) => ({ id: `k${index}`, email: 'dom@poczta.pl', ...client }) as StudioClient)
  expect(refusedAddresses(known).has('dom@poczta.pl')).toBe(isRefused)
})

test.each([
  ['fits into today', { sentToday: 40, waiting: 10 }, 50, '', null],
  ['waits behind another', { sentToday: 40, waiting: 160 }, 150, '', '2026-03-05'],
  ['is planned for when the others are gone', { sentToday: 40, waiting: 160 }, 150, '2026-03-04T17:30', '2026-03-05'],
  ['is planned for one day', { sentToday: 100, waiting: 0 }, 100, '2026-03-03T17:30', null],
])('a campaign that %s has a last day', (_what, counts, count, schedule, day) => {
  const now = new Date('2026-03-02T11:00:00Z')
  expect(lastSendingDay(counts, { count, schedule, dailyLimit: 100 }, now)).toBe(day)
})

import { expect, test } from 'vitest'
import { nowyWynikOsoby } from '@/reports/team/personResults'
import { type AgentRow, shownAgents } from './agentRows'

const row = (name: string, biuro: string, fields: Partial<AgentRow> = {}): AgentRow => ({
  ...nowyWynikOsoby({ id: name, email: `${name}@x.pl`, name, role: 'Doradca', orgId: biuro }),
  orgId: biuro,
  biuro,
  ...fields,
})
const renewal = { leadId: 'l', klient: '', koniec: 0, skladka: 0, towarzystwo: '', bezKontaktu: false }
const rows = [
  row('Ola', 'Lipowa', { odnowienia: Array.from({ length: 9 }, () => renewal) }),
  row('Jan', 'Polna', { odnowienia: [renewal], odnBezKontaktu: 1 }),
  row('Ewa', 'Polna', { cel: 100, skladka: 50 }),
]

test.each([
  ['one neglected renewal outweighs any number of others', { sort: { key: 'odn', descending: true } }, 'Jan Ola Ewa'],
  ['who has no goal stands below who has one', { sort: { key: 'cel', descending: true } }, 'Ewa Ola Jan'],
  ['a search looks at offices too', { search: ' POLNA ' }, 'Ewa Jan'],
  ['one office', { orgId: 'Lipowa' }, 'Ola'],
])('%s', (_what, choice, names) => {
  const asked = { orgId: '', search: '', sort: { key: 'imie', descending: false }, ...choice }
  expect(
    shownAgents(rows, asked)
      .map(({ osoba }) => osoba.name)
      .join(' '),
  ).toBe(names)
})

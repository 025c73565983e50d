import { expect, test } from 'vitest'
import type { PolisaSprawy, SprawaSzkody } from '@/core/records/claim'
import type { Policy } from '@/core/records/policy'
import { sprawyOsoby, sprawyPolisy, sumaWyplat } from './policyClaims'

function claim(entry: Partial<PolisaSprawy>, rest: Partial<SprawaSzkody> = {}): SprawaSzkody {
  return { polisy: [{ zrodlo: 'portfel', wybrana: true, numer: '', klucz: '', ...entry }], ...rest } as SprawaSzkody
}

test.each<[what: string, Policy, claim: SprawaSzkody, belongs: boolean]>([
  ['its id, whatever place it has now', { id: 'a', number: '12' }, claim({ polisaId: 'a', klucz: 'p0:' }), true],
  ['another policy of the same number', { id: 'a', number: '12' }, claim({ polisaId: 'b', numer: '12' }), false],
  ['its number, from before ids', { id: 'a', number: ' ab 12' }, claim({ numer: 'AB 12 ' }), true],
  ['its place, without a number', { number: 'W toku' }, claim({ klucz: 'p2:' }), true],
  ['another place, without a number', { number: 'W toku' }, claim({ klucz: 'p1:' }), false],
  ['a policy that was not chosen', { id: 'a' }, claim({ polisaId: 'a', wybrana: false }), false],
  [
    'one that came from the portfolio',
    { id: 'a' },
    claim({ polisaId: 'a', wybrana: false }, { zrodlo: 'portfel_migracja' }),
    true,
  ],
  ['a deleted claim', { id: 'a' }, claim({ polisaId: 'a' }, { deleted: true }), false],
  ['a policy entered by hand', { number: '12' }, claim({ zrodlo: 'reczna', numer: '12' }), false],
])('a policy is told by %s', (_what, policy, given, belongs) => {
  expect(sprawyPolisy([given], policy, 2)).toHaveLength(belongs ? 1 : 0)
})

test('a person’s claims are found by name, and payouts add up to the grosz', () => {
  const claims = [
    claim({}, { poszkodowany: { klucz: 'klient', imie: 'Anna Nowak' }, kwoty: { wyplacona: 0.1 } as never }),
    claim({}, { poszkodowany: null, kwoty: { wyplacona: 0.2 } as never }),
  ]
  expect(sprawyOsoby(claims, ' anna nowak')).toEqual([claims[0]])
  expect(sprawyOsoby(claims, '')).toEqual([])
  expect(sumaWyplat(claims)).toBe(0.3)
})

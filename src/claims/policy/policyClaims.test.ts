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

test('a person’s claims are found by name', () => {
  const claims = [
    claim({}, { poszkodowany: { klucz: 'klient', imie: 'Anna Nowak' } }),
    claim({}, { poszkodowany: null }),
  ]
  expect(sprawyOsoby(claims, ' anna nowak')).toEqual([claims[0]])
  expect(sprawyOsoby(claims, '')).toEqual([])
})

test('of two policies of one insurer each has what it paid', () => {
  const polisy = ['life', 'accident'].map((id) => ({ ...claim({ polisaId: id }).polisy![0], klucz: id }))
  const payout = (kwota: number, polisa?: string) => ({ kwota, polisa, data: '', opis: '' })
  const wyplaty = [payout(100.1, 'life'), payout(30.2, 'accident'), payout(7)]
  const paid = claim({}, { polisy, wyplaty, kwoty: { wyplacona: 137.3 } as never })
  expect(sumaWyplat([paid], { id: 'life' }, 0)).toBe(107.1)
  expect(sumaWyplat([paid], { id: 'accident' }, 1), 'with the one that names none').toBe(37.2)
})

test('a payout counts on the policies of the insurer whom the claim follows, to the grosz', () => {
  const [warta, pzu] = ['Warta', 'PZU'].map((towarzystwo) => ({
    ...claim({ polisaId: towarzystwo }).polisy![0],
    towarzystwo,
  }))
  const paid = (wyplacona: number, polisy: PolisaSprawy[]) =>
    claim({}, { polisy, towarzystwo: 'TUiR Warta S.A.', kwoty: { wyplacona } as never })
  const claims = [paid(0.1, [warta, pzu]), paid(0.2, [warta])]
  expect(sumaWyplat(claims, { id: 'Warta' }, 0)).toBe(0.3)
  expect(sumaWyplat(claims, { id: 'PZU' }, 1)).toBe(0)
  expect(sumaWyplat([paid(7, [pzu])], { id: 'PZU' }, 1), 'noted under the insurer’s earlier name').toBe(7)
})

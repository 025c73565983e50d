/*
 * Small catalogues built in memory pin down how a policy finds its product, how products and
 * riders are listed for an insurer, and how spellings of one insurer are merged. The expected
 * lists are compared in order, so ranking is tested along with membership.
 */
import { expect, test } from 'vitest'
import type { ProduktKatalogu } from './catalogue'
import {
  dodatkiTowarzystwa,
  dopasujProduktOwu,
  grupujTowarzystwa,
  produktyInnychTowarzystw,
  produktyTowarzystwa,
} from './matchProduct'

/**
 * The name doubles as the id, so expectations read as names; products of two insurers with one
 * name share an id.
 */
function product(name: string, company = 'Allianz', segment = 'Życie'): ProduktKatalogu {
  return { id: name, name, company, segment, grupowy: false, status: 'w_sprzedazy', tresc: true }
}
const ids = (products: ProduktKatalogu[]) => products.map(({ id }) => id)

test.each([
  ['two words of three', { produkt: 'Bezpieczna Rodzina Max' }, 'Bezpieczna Rodzina Premium'],
  ['one word of three', { produkt: 'Bezpieczna Podróż Max' }, undefined],
  ['one word of two', { produkt: 'Domowy spokój na lata' }, 'Spokój Jutra'],
  ['another spelling of the insurer', { produkt: 'Spokój Jutra', towarzystwo: 'tu allianz' }, 'Spokój Jutra'],
  ['another insurer', { produkt: 'Spokój Jutra', towarzystwo: 'Warta' }, undefined],
  [
    'a chosen product',
    { produkt: 'Spokój Jutra', owuProductId: 'Bezpieczna Rodzina Premium' },
    'Bezpieczna Rodzina Premium',
  ],
  ['a chosen product that is gone', { produkt: 'Spokój Jutra', owuProductId: 'old' }, undefined],
  ['equally good products: the first', { produkt: 'Jutra' }, 'Spokój Jutra'],
])('a policy with %s', (_what, policy, id) => {
  // `Jutra` fits the last two equally, so their order here decides the final row.
  const catalogue = [product('Bezpieczna Rodzina Premium'), product('Spokój Jutra'), product('Wschód Jutra')]
  // The row is spread last, so its own insurer replaces the default one. No match gives undefined.
  expect(dopasujProduktOwu({ towarzystwo: 'Allianz', ...policy }, catalogue)?.id).toBe(id)
})

const riders = ['Szpital', 'Złamania (dla Ochrona Plus)', 'Operacje (do Ochrona Plus)', 'NNW (do Auto)']
/**
 * The tests below take `catalogue[0]` as the product whose riders they ask for, so `Ochrona Plus`
 * must stay first.
 */
const catalogue = [
  product('Ochrona Plus'),
  product('Jutro Extra'),
  product('Ochrona Jutra', 'ALLIANZ'),
  product('Ochrona Jutra', 'Warta'),
  ...riders.map((name) => product(name, 'Allianz', 'Umowy dodatkowe')),
]

test('an insurer’s products are ranked by what was typed, and riders are no products', () => {
  // Both names hold two of the three typed words; `Jutro Extra` holds none and drops out.
  expect(ids(produktyTowarzystwa(catalogue, 'allianz', 'ochrona jutra plus'))).toEqual([
    'Ochrona Jutra',
    'Ochrona Plus',
  ])
  // With nothing typed the order is alphabetical, not that of the catalogue.
  expect(ids(produktyTowarzystwa(catalogue, 'allianz'))).toEqual(['Jutro Extra', 'Ochrona Jutra', 'Ochrona Plus'])
  // A bare legal form names no insurer and must not match them all.
  expect(produktyTowarzystwa(catalogue, 'S.A.')).toEqual([])
})

test('under an insurer’s new name the products of his old one are found, and riders go by those', () => {
  expect(produktyTowarzystwa(catalogue, 'Nowa Nazwa')).toEqual([])
  expect(ids(produktyInnychTowarzystw(catalogue, 'Nowa Nazwa', 'ochrona plus'))[0]).toBe('Ochrona Plus')
  // Only Warta's product is left, since `ALLIANZ` is the same insurer in capitals.
  expect(ids(produktyInnychTowarzystw(catalogue, 'allianz'))).toEqual(['Ochrona Jutra'])
  expect(dodatkiTowarzystwa(catalogue, catalogue[0], 'Nowa Nazwa').pasujace).toHaveLength(3)
})

test('riders written for the product come first, those of other products stand apart', () => {
  const { pasujace, inne } = dodatkiTowarzystwa(catalogue, catalogue[0], '')
  // `Szpital` names no product, so it fits too, but after those that name this one.
  expect(ids(pasujace)).toEqual(['Operacje (do Ochrona Plus)', 'Złamania (dla Ochrona Plus)', 'Szpital'])
  expect(ids(inne)).toEqual(['NNW (do Auto)'])
})

test('an insurer is offered once, as the library writes him most often', () => {
  // Two spellings occur twice each, and the one met first gives the name.
  const spellings = ['Ergo Hestia', 'STU Ergo Hestia', 'STU Ergo Hestia', 'ERGO HESTIA', 'Ergo Hestia', '-']
  const [group, ...others] = grupujTowarzystwa(spellings.map((company) => product('A', company)))
  expect(others).toEqual([])
  // `ERGO HESTIA` differs only in case, so it is not listed among the other spellings.
  expect(group).toMatchObject({ klucz: 'ergo hestia', nazwa: 'Ergo Hestia', inne: ['STU Ergo Hestia'] })
  expect(group.szukaj).toContain('hestia')
})

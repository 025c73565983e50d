import { expect, test } from 'vitest'
import type { ProduktKatalogu } from './catalogue'
import {
  brakujaceDodatki,
  dodatkiZParametrow,
  dopasujDodatkiZDokumentu,
  kodSwiadczeniaZNazwy,
  nowyDodatekPolisy,
} from './policyRiders'

test.each([
  ['Pobyt w szpitalu w wyniku NW', 'pobytWSzpitaluNw'],
  ['Pobyt w szpitalu (choroba lub wypadek)', 'pobytWSzpitaluChoroba'],
  ['Zgon w szpitalu', 'pobytWSzpitaluChoroba'],
  ['Śmierć małżonka', 'smiercMalzonka'],
  ['Śmierć w wypadku', 'smiercNw'],
  ['Rak', 'nowotworZlosliwy'],
  ['Czasowa niezdolność do pracy', 'niezdolnoscDoPracyCzasowa'],
  ['Assistance Medyczne', ''],
])('a rider called "%s" pays for "%s"', (name, code) => expect(kodSwiadczeniaZNazwy(name)).toBe(code))

const library = ['Operacje chirurgiczne Premium', 'Leczenie szpitalne'].map(
  (name) => ({ id: name, name }) as ProduktKatalogu,
)

test('riders read from a document find their products, and each is taken once', () => {
  const read = (name: string, sum = '', dailyRate = '') => ({ name, sum, dailyRate })
  const riders = dopasujDodatkiZDokumentu(
    [
      read('Operacje chirurgiczne', '20 000 zł'),
      read('Pobyt w szpitalu w wyniku NW', '', '1 250,50'),
      read('Szpital po wypadku', '', '80'),
      read('Assistance Medyczne', '1.234,50'),
      read(' '),
    ],
    library,
  )
  expect(riders.map(({ id, suma, stawka }) => [id, suma, stawka])).toEqual([
    ['p:Operacje chirurgiczne Premium', 20_000, null],
    ['k:pobytWSzpitaluNw', null, 1250.5],
    ['k:assistance-medyczne', 1234.5, null],
  ])
})

test('what a client lacks is known once the agent has confirmed his riders', () => {
  const zParametrow = dodatkiZParametrow({
    zakresy: [
      { kod: 'smierc', status: 'objete' },
      { kod: 'operacje', status: 'umowa_dodatkowa', swiadczenie: 'Operacje' },
      { kod: 'urodzenieDziecka', status: 'opcja_za_doplata' },
      { kod: 'urodzenieDziecka', status: 'opcja_za_doplata', swiadczenie: 'Wariant 2' },
    ],
  })
  const offered = { zBiblioteki: library, zParametrow }
  const dodatki = [nowyDodatekPolisy({ kod: 'pobytWSzpitaluChoroba' })]
  expect(brakujaceDodatki({ dodatki }, offered)).toEqual([])
  expect(brakujaceDodatki({ dodatki, zatwierdzono: '2026-01-10' }, offered).map(({ kod }) => kod)).toEqual([
    'operacje',
    'urodzenieDziecka',
  ])
})

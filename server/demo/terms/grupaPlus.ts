import type { ZakresOwu } from '@/core/records/terms'
import { type DemoTerms, type Provision, reporting } from './demoTerms'

const warianty = ['Pakiet Srebrny', 'Pakiet Złoty']

/** The same benefit in both packages. */
function benefit(
  kod: string,
  event: string,
  amounts: readonly [number, number],
  more: Partial<ZakresOwu> = {},
): Provision {
  const [silver, gold] = amounts
  return [
    `${event}: ${silver} zł w Pakiecie Srebrnym, ${gold} zł w Pakiecie Złotym.`,
    { zakresy: amounts.map((kwota, place) => ({ kod, status: 'objete', kwota, wariant: warianty[place], ...more })) },
  ]
}

export const grupaPlus: DemoTerms = {
  id: 'bursztyn-grupa-plus',
  company: 'Bursztyn Życie',
  name: 'Grupa Plus',
  symbol: 'GP-7',
  segment: 'Życie grupowe',
  grupowy: true,
  warianty,
  versions: ['2021-01-01', '2023-07-01'],
  pages: [
    [
      ['OGÓLNE WARUNKI GRUPOWEGO UBEZPIECZENIA NA ŻYCIE GRUPA PLUS'],
      ['Ubezpieczonym jest pracownik, który przystąpił do umowy. Pracodawca wybiera jeden z dwóch pakietów.'],
      benefit('smierc', 'Śmierć ubezpieczonego', [50_000, 80_000]),
      benefit('smiercNw', 'Śmierć ubezpieczonego w wyniku wypadku, dodatkowo', [50_000, 80_000]),
      benefit('smiercMalzonka', 'Śmierć małżonka', [10_000, 16_000]),
      benefit('smiercRodzica', 'Śmierć rodzica ubezpieczonego lub jego małżonka', [2000, 3000]),
      benefit('smiercDziecka', 'Śmierć dziecka', [4000, 6000]),
      benefit('osierocenieDziecka', 'Osierocenie dziecka', [4000, 6000]),
    ],
    [
      benefit('urodzenieDziecka', 'Urodzenie dziecka', [1500, 2000], { karencjaDni: 270 }),
      benefit('powazneZachorowanie', 'Poważne zachorowanie ubezpieczonego', [5000, 10_000], { karencjaDni: 90 }),
      benefit('pobytWSzpitaluChoroba', 'Dzień pobytu w szpitalu z powodu choroby', [50, 80], { karencjaDni: 30 }),
      benefit('pobytWSzpitaluNw', 'Dzień pobytu w szpitalu po wypadku', [100, 160]),
      ['Płacimy za pobyt, który trwał co najmniej 2 dni.', { pola: { szpitalMinPobytDni: { liczba: 2 } } }],
      ['Karencji nie stosujemy wobec osób, które przystąpiły w ciągu 3 miesięcy od zatrudnienia.'],
      ['Nie płacimy za chorobę rozpoznaną przed przystąpieniem do umowy.', { wylaczenie: 'wcześniejsza choroba' }],
    ],
    reporting(30, 'tel. 58 000 00 30'),
  ],
}

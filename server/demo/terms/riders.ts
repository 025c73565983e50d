import { type DemoTerms, reporting } from './demoTerms'

/** Riders that the insurer sells as products of their own. */
export const szpitalPlus: DemoTerms = {
  id: 'zorza-szpital-plus',
  company: 'Zorza Życie',
  name: 'Szpital Plus (do Ochrona Życia)',
  symbol: 'SP/02',
  segment: 'Umowy dodatkowe',
  versions: ['2022-01-01'],
  pages: [
    [
      ['WARUNKI UMOWY DODATKOWEJ SZPITAL PLUS'],
      [
        'Za każdy dzień pobytu w szpitalu, z powodu choroby lub wypadku, płacimy stawkę wpisaną na polisie.',
        {
          zakresy: [
            { kod: 'pobytWSzpitaluChoroba', status: 'objete', karencjaDni: 30 },
            { kod: 'pobytWSzpitaluNw', status: 'objete' },
          ],
        },
      ],
      ['Płacimy za pobyt, który trwał co najmniej 2 dni.', { pola: { szpitalMinPobytDni: { liczba: 2 } } }],
    ],
    reporting(14, 'tel. 22 000 00 14'),
  ],
}

export const powrotDoZdrowia: DemoTerms = {
  id: 'zorza-powrot-do-zdrowia',
  company: 'Zorza Życie',
  name: 'Leczenie nowotworu (do Ochrona Życia)',
  symbol: 'LN/01',
  segment: 'Umowy dodatkowe',
  versions: ['2023-01-01'],
  pages: [
    [
      ['WARUNKI UMOWY DODATKOWEJ LECZENIE NOWOTWORU'],
      [
        'Po rozpoznaniu nowotworu złośliwego wypłacamy 100% sumy tej umowy. Karencja wynosi 90 dni.',
        { zakresy: [{ kod: 'nowotworZlosliwy', status: 'objete', procentSumy: 100, karencjaDni: 90 }] },
      ],
      [
        'Za terapię onkologiczną, w tym chemioterapię, wypłacamy 10% sumy.',
        { zakresy: [{ kod: 'terapieOnkologiczne', status: 'objete', procentSumy: 10, karencjaDni: 90 }] },
      ],
    ],
    reporting(14, 'tel. 22 000 00 14'),
  ],
}

import { type DemoTerms, reporting } from './demoTerms'

/** Just read out of its terms: nobody has checked the parameters. */
export const zdrowieNaCoDzien: DemoTerms = {
  id: 'modrzew-zdrowie',
  company: 'Modrzew Ubezpieczenia',
  name: 'Zdrowie na co dzień',
  symbol: 'ZD/1',
  segment: 'Zdrowie',
  isUnchecked: true,
  versions: ['2026-01-01'],
  pages: [
    [
      ['OGÓLNE WARUNKI UBEZPIECZENIA ZDROWIE NA CO DZIEŃ'],
      [
        'Za każdy dzień pobytu w szpitalu z powodu choroby płacimy 150 zł, nie dłużej niż przez 60 dni w roku.',
        {
          zakresy: [{ kod: 'pobytWSzpitaluChoroba', status: 'objete', kwota: 150, karencjaDni: 30 }],
          pola: { szpitalLimitDniPobyt: { liczba: 60, jednostka: 'dni' } },
        },
      ],
      [
        'Koszt drugiej opinii medycznej pokrywamy za dopłatą do składki.',
        { zakresy: [{ kod: 'drugaOpiniaMedyczna', status: 'opcja_za_doplata' }] },
      ],
      ['Ochrona nie obejmuje zabiegów medycyny estetycznej.', { wylaczenie: 'medycyna estetyczna' }],
    ],
    reporting(14, 'tel. 61 000 00 07'),
  ],
}

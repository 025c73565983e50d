import { type DemoTerms, type Provision, reporting } from './demoTerms'

function fracture(opis: string, kwota: number): Provision {
  return [`${opis}: ${kwota} zł.`, { zlamaniaTabela: { opis, kwota } }]
}

function injury(opis: string, procentOd: number, procentDo: number): Provision {
  return [`${opis}: od ${procentOd}% do ${procentDo}%.`, { uszczerbekTabela: { opis, procentOd, procentDo } }]
}

export const nnwRodzina: DemoTerms = {
  id: 'modrzew-nnw-rodzina',
  company: 'Modrzew Ubezpieczenia',
  name: 'NNW Rodzina',
  symbol: 'NNW/R/2',
  segment: 'NNW',
  versions: ['2020-06-01', '2025-01-01'],
  pages: [
    [
      ['OGÓLNE WARUNKI UBEZPIECZENIA NNW RODZINA'],
      ['Ochrona obejmuje następstwa nieszczęśliwych wypadków w kraju i za granicą, przez całą dobę.'],
      ['Nieszczęśliwy wypadek to nagłe zdarzenie z przyczyny zewnętrznej. Zawał serca i udar mózgu nie są wypadkiem.'],
      [
        'Po śmierci ubezpieczonego w wyniku wypadku wypłacamy 100% sumy ubezpieczenia.',
        { zakresy: [{ kod: 'smiercNw', status: 'objete', procentSumy: 100 }] },
      ],
      [
        'Za trwały uszczerbek na zdrowiu wypłacamy taki procent sumy, jaki procent uszczerbku stwierdzono.',
        {
          zakresy: [{ kod: 'trwalyUszczerbekNw', status: 'objete' }],
          pola: { uszczerbekSposobLiczenia: { wartosc: 'procent uszczerbku od sumy ubezpieczenia' } },
        },
      ],
      injury('Ograniczenie ruchomości nadgarstka', 2, 10),
      injury('Ograniczenie ruchomości stawu kolanowego', 3, 20),
      injury('Utrata palca dłoni', 4, 15),
      injury('Wstrząśnienie mózgu z trwałymi następstwami', 5, 20),
    ],
    [
      ['ZŁAMANIA, OPARZENIA I SZPITAL'],
      [
        'Za złamanie lub oparzenie wypłacamy kwotę z tabeli, niezależnie od uszczerbku.',
        { zakresy: [{ kod: 'zlamaniaOparzenia', status: 'objete' }] },
      ],
      fracture('Złamanie ręki, w tym nadgarstka i przedramienia', 600),
      fracture('Złamanie nogi w obrębie podudzia lub stopy', 800),
      fracture('Złamanie kości udowej lub miednicy', 2000),
      fracture('Złamanie żeber', 400),
      fracture('Oparzenie II lub III stopnia', 500),
      [
        'Za pobyt w szpitalu po wypadku płacimy 80 zł za dzień.',
        { zakresy: [{ kod: 'pobytWSzpitaluNw', status: 'objete' }], pola: { szpitalStawkaDzien: { liczba: 80 } } },
      ],
      ['Płacimy od drugiego dnia pobytu.', { pola: { szpitalOdDnia: { liczba: 2 } } }],
      [
        'Pobyt w szpitalu z powodu choroby nie jest objęty ochroną.',
        { zakresy: [{ kod: 'pobytWSzpitaluChoroba', status: 'wylaczone' }], wylaczenie: 'choroba' },
      ],
      ['Nie płacimy za wypadki przy wyczynowym uprawianiu sportu.', { wylaczenie: 'sport wyczynowy' }],
    ],
    reporting(7, 'tel. 61 000 00 07'),
  ],
}

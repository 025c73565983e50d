import type { ZakresOwu } from '@/core/records/terms'
import { type DemoTerms, type Provision, reporting } from './demoTerms'

function operation(nazwa: string, percent: number): Provision {
  return [`${nazwa}: ${percent}% sumy.`, { operacjeTabela: { nazwa, procentSumy: percent } }]
}

function illness(nazwa: string, percent: number): Provision {
  return [`${nazwa}: ${percent}% sumy ubezpieczenia.`, { powazneZachorowania: { nazwa, procentSumy: percent } }]
}

const rider = (kod: string, more: Partial<ZakresOwu> = {}): ZakresOwu => ({ kod, status: 'umowa_dodatkowa', ...more })

export const ochronaZycia: DemoTerms = {
  id: 'zorza-ochrona-zycia',
  company: 'Zorza Życie',
  name: 'Ochrona Życia',
  symbol: 'OZ/04',
  segment: 'Życie',
  versions: ['2019-01-01', '2024-03-01'],
  pages: [
    [
      ['OGÓLNE WARUNKI UBEZPIECZENIA OCHRONA ŻYCIA'],
      ['Nieszczęśliwy wypadek to zdarzenie nagłe, wywołane przyczyną zewnętrzną, niezależne od woli ubezpieczonego.'],
      [
        'Pobyt w szpitalu to nieprzerwane leczenie stacjonarne. Dzień przyjęcia i dzień wypisu liczą się jako osobne dni.',
      ],
      ['ŚWIADCZENIA Z UMOWY GŁÓWNEJ'],
      [
        'Po śmierci ubezpieczonego wypłacamy uposażonym 100% sumy ubezpieczenia.',
        { zakresy: [{ kod: 'smierc', status: 'objete', procentSumy: 100, swiadczenie: 'Śmierć ubezpieczonego' }] },
      ],
      [
        'Za opłatą dodatkowej składki przejmujemy opłacanie składek, gdy ubezpieczony stanie się trwale niezdolny do pracy.',
        {
          zakresy: [
            { kod: 'zwolnienieZeSkladek', status: 'opcja_za_doplata', swiadczenie: 'Przejęcie opłacania składek' },
          ],
        },
      ],
      [
        'Za opłatą dodatkowej składki każde osierocone dziecko do 25. roku życia otrzymuje 20 000 zł.',
        {
          zakresy: [
            {
              kod: 'osierocenieDziecka',
              status: 'opcja_za_doplata',
              kwota: 20_000,
              swiadczenie: 'Osierocenie dziecka',
            },
          ],
        },
      ],
    ],
    [
      ['UMOWY DODATKOWE: WYPADEK'],
      [
        'Gdy śmierć nastąpiła w wyniku nieszczęśliwego wypadku, wypłacamy dodatkowo 100% sumy tej umowy.',
        { zakresy: [rider('smiercNw', { procentSumy: 100, swiadczenie: 'Śmierć w wyniku wypadku' })] },
      ],
      [
        'Za każdy procent trwałego uszczerbku wypłacamy 1% sumy tej umowy. Procent ustala lekarz orzecznik po zakończeniu leczenia.',
        {
          zakresy: [rider('trwalyUszczerbekNw', { swiadczenie: 'Trwały uszczerbek po wypadku' })],
          pola: { uszczerbekSposobLiczenia: { wartosc: '1% sumy za każdy procent uszczerbku' } },
        },
      ],
      ['UMOWY DODATKOWE: SZPITAL I OPERACJE'],
      [
        'Za pobyt w szpitalu z powodu choroby lub wypadku płacimy za każdy dzień. Ochrona po chorobie zaczyna się po 30 dniach karencji.',
        {
          zakresy: [
            rider('pobytWSzpitaluChoroba', { karencjaDni: 30, swiadczenie: 'Pobyt w szpitalu (choroba)' }),
            rider('pobytWSzpitaluNw', { swiadczenie: 'Pobyt w szpitalu (wypadek)' }),
          ],
        },
      ],
      ['Stawka za dzień pobytu wynosi 150 zł.', { pola: { szpitalStawkaDzien: { liczba: 150, jednostka: 'zł' } } }],
      [
        'Gdy pobyt jest następstwem nieszczęśliwego wypadku, stawka za dzień wynosi 300 zł.',
        { pola: { szpitalStawkaPoWypadku: { liczba: 300, jednostka: 'zł' } } },
      ],
      [
        'Za dzień na oddziale intensywnej terapii płacimy dodatkowo 300 zł.',
        { pola: { szpitalStawkaOIOM: { liczba: 300, jednostka: 'zł' } } },
      ],
      [
        'Płacimy za pobyt, który trwał co najmniej 3 dni.',
        { pola: { szpitalMinPobytDni: { liczba: 3, jednostka: 'dni' } } },
      ],
      [
        'W ciągu jednego pobytu płacimy najwyżej za 90 dni.',
        { pola: { szpitalLimitDniPobyt: { liczba: 90, jednostka: 'dni' } } },
      ],
      [
        'Za operację chirurgiczną wypłacamy procent sumy z tabeli. Karencja wynosi 90 dni i nie dotyczy wypadków.',
        { zakresy: [rider('operacje', { karencjaDni: 90, swiadczenie: 'Operacje chirurgiczne' })] },
      ],
      operation('Usunięcie wyrostka robaczkowego', 2),
      operation('Usunięcie pęcherzyka żółciowego', 3),
      operation('Endoproteza stawu biodrowego lub kolanowego', 8),
      operation('Zespolenie złamanej kości', 4),
      operation('Pomostowanie naczyń wieńcowych', 15),
    ],
    [
      ['UMOWY DODATKOWE: POWAŻNE ZACHOROWANIE'],
      [
        'Po rozpoznaniu choroby z listy wypłacamy procent sumy ubezpieczenia, najwyżej 200 000 zł. Karencja wynosi 90 dni.',
        {
          zakresy: [
            rider('powazneZachorowanie', { karencjaDni: 90, limit: 200_000, swiadczenie: 'Poważne zachorowanie' }),
          ],
        },
      ],
      illness('Nowotwór złośliwy', 50),
      illness('Zawał serca', 40),
      illness('Udar mózgu', 40),
      illness('Stwardnienie rozsiane', 30),
      ['WYŁĄCZENIA'],
      [
        'Nie odpowiadamy za śmierć w wyniku samobójstwa w ciągu pierwszych 24 miesięcy umowy.',
        { wylaczenie: 'samobójstwo' },
      ],
      [
        'Nie płacimy za zdarzenia, do których doszło, gdy ubezpieczony był pod wpływem alkoholu lub narkotyków.',
        { wylaczenie: 'alkohol' },
      ],
      ['Nie płacimy za pobyt w sanatorium, uzdrowisku ani na oddziale rehabilitacji.', { wylaczenie: 'sanatorium' }],
    ],
    reporting(14, 'tel. 22 000 00 14'),
  ],
}

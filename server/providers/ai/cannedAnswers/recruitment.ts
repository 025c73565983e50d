import type { CannedAnswer } from '../../standIns'

export default [
  {
    phrase: 'Przepisz fakty z CV',
    answer: {
      praca: [{ okres: '2022–2026', stanowisko: 'Doradca klienta', firma: 'Salon meblowy Orzech' }],
      branze: ['handel'],
      sprzedawal: 'meble na wymiar',
      wyksztalcenie: 'średnie ekonomiczne',
      jezyki: 'angielski B1',
      prawoJazdy: 'B',
      certyfikaty: [],
    },
  },
  {
    phrase: 'Przepisz z CV dane do formularza',
    answer: { imie: 'Natalia', nazwisko: 'Wilk', miasto: 'Wieliczka', doswiadczenie: '1_3_lata', sprzedawal: ['inne'] },
  },
  {
    phrase: 'Napisz ogłoszenie o pracę',
    answer: {
      tytul: 'Agent ubezpieczeniowy, uczymy od zera',
      opis: 'Szukamy osoby, która lubi rozmawiać z ludźmi i dotrzymuje słowa.\n\nDostaniesz opiekuna na pierwsze trzy miesiące.',
    },
  },
] satisfies CannedAnswer[]

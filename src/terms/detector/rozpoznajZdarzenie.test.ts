/*
 * Each description goes through the recogniser alone, with no shared state, and the whole result
 * is compared, so an extra recognised field fails its row too.
 */
import { expect, test } from 'vitest'
import { rozpoznajZdarzenie } from './rozpoznajZdarzenie'

// In the second row 3 stands for both counts, since the first number of days wins.
test.each([
  [
    'Złamała rękę na nartach, 4 dni w szpitalu, w tym 2 dni na OIOM',
    { rodzaje: ['zlamanie', 'szpital'], dni: 4, dniOIOM: 2 },
  ],
  ['Na OIOM 3 dni, razem 5 dni', { rodzaje: ['szpital'], dni: 3, dniOIOM: 3 }],
  ['Uraz kolana po kolizji, syn klienta', { rodzaje: ['uraz'], przyczyna: 'komunikacyjny', relacja: 'dziecko' }],
  ['Żona upadła, złamanie i uraz', { rodzaje: ['zlamanie'], przyczyna: 'wypadek', relacja: 'malzonek' }],
  ['Zmarł ojciec, rak', { rodzaje: ['zgon', 'zachorowanie'], relacja: 'rodzic' }],
  ['Brak prądu w 2024 roku', {}],
])('%s', (text, event) => expect(rozpoznajZdarzenie(text)).toEqual(event))

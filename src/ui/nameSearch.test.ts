import { expect, test } from 'vitest'
import { dopasujOpcjeDoTekstu, filtrujOpcje, searched, searchTest } from './nameSearch'

test.each([
  ['', true],
  [' - ', true],
  ['urbanska katarzyna', true],
  ['Katarzyna  Urb ', true],
  ['URBAŃSKA, K', true],
  ['Urbańska Anna', false],
  ['664080549', true],
  ['+48 664-080-549', true],
  ['0048 664 08', true],
  ['Urbańska 549', false],
  ['pzu 2026', true],
  ['1234562026', true],
  ['49', false],
])('"%s" finds Katarzyna Urbańska: %s', (typed, isFound) => {
  const numbers = ['664 080 549', 'PZU/123-456/2026']
  expect(searchTest(typed)(searched(['Katarzyna Urbańska', undefined, numbers[1]], numbers))).toBe(isFound)
})

test.each([
  ['Jürgen Größmann', ['GRÖSSMANN', 'großmann']],
  ['İpek Işık', ['ışık', 'IŞIK', 'isik', 'ipek', 'İPEK']],
  ['ışıl Çınar', ['Işıl', 'IŞIL ÇINAR', 'cinar']],
  ['Гнатюк Дем’яненко', ['hnatiuk', 'Gnatyuk', 'гнатюк', "дем'ян", 'demianenko']],
  ['Hnatiuk Jan', ['Гнатюк']],
  ["Mary O'Neill", ['o’neill', 'oneill', 'O´Neill', 'o`neill']],
  ['Ηλίας Παπαδόπουλος', ['ΗΛΙΑΣ ΠΑΠΑΔΟΠΟΥΛΟΣ', 'παπαδοπουλοσ', 'Papadopoulos', 'ilias pap']],
])('%s is found as %j', (name, typed) => {
  expect(typed.filter((one) => !searchTest(one)(searched([name])))).toEqual([])
})

const options = [
  { label: 'STU Ergo Hestia' },
  { label: 'Ergo Hestia' },
  { label: 'NN', search: 'nationale nederlanden' },
  { label: 'Ochrona+' },
  { label: 'Ochrona Łódź' },
]
const labels = (found: { label: string }[]) => found.map(({ label }) => label)

test.each([
  ['ergo', ['Ergo Hestia', 'STU Ergo Hestia']],
  ['neder', ['NN']],
  ['lodz ochrona', ['Ochrona Łódź']],
  ['ochrona+', ['Ochrona+']],
  [' ', labels(options)],
])('"%s" finds %j', (typed, found) => expect(labels(filtrujOpcje(options, typed))).toEqual(found))

test('whoever is called so comes before namesakes in part, and before those who have it in the line below', () => {
  const clients = [
    { label: 'Ewa Nowak', hint: 'Polisa sprzedana' },
    { label: 'Jan Lisowski', hint: 'Nowy' },
    { label: 'Weronika Lis', hint: 'Polisa sprzedana' },
  ]
  expect(labels(filtrujOpcje(clients, 'Lis'))).toEqual(['Weronika Lis', 'Jan Lisowski', 'Ewa Nowak'])
})

test('products of the kind that is sold stay before the others', () => {
  const products = [
    { label: 'Ubezpieczenie domów', group: 'Pasujące' },
    { label: 'Assistance Dom', group: 'Pozostałe' },
  ]
  expect(filtrujOpcje(products, 'dom')).toEqual(products)
})

test.each([
  ['nn', 'NN'],
  ['ubezpieczenie w hestii', 'STU Ergo Hestia'],
  ['umowa dodatkowa', undefined],
  ['ochrona jutra i rodziny', undefined],
])('"%s", dictated, means %s', (spoken, label) => expect(dopasujOpcjeDoTekstu(options, spoken)?.label).toBe(label))

import { expect, test } from 'vitest'
import { categoryOfProduct } from './productCategory'

test.each([
  ['life', ['Życie', 'Ochrona Życia Plus', 'Term life']],
  ['motor', ['OC/AC', 'OC + AC + NNW', 'Komunikacyjne', 'Motor insurance', 'Autocasco']],
  ['property', ['Bezpieczny Dom', 'Ubezpieczenie mieszkania', 'Home']],
  ['liability', ['OC w życiu prywatnym', 'OC zawodowe lekarza', 'Public liability']],
  ['accident', ['NNW szkolne', 'Następstwa nieszczęśliwych wypadków']],
  ['travel', ['Podróże: koszty leczenia', 'Travel']],
  ['group', ['Grupowe na życie']],
  ['agri', ['OC rolników', 'Budynki w gospodarstwie rolnym']],
  ['transport', ['OCP krajowe', 'Flota z OCP']],
  ['business', ['Mienie firmy']],
  ['investment', ['IKZE z ochroną życia']],
  ['health', ['Prywatna opieka medyczna']],
  ['other', ['Cztery Łapy', '', undefined]],
])('%s', (category, names) => {
  for (const name of names) expect(categoryOfProduct(name), name).toBe(category)
})

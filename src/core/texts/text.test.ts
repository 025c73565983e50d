import { afterEach, expect, test } from 'vitest'
import { chooseStartLanguage } from './languages'
import {
  addCatalogue,
  intlLocale,
  switchLanguage,
  translate,
  translateInto,
  translateKeyPair,
  translateStoredValue,
} from './text'

addCatalogue('pl', { './sek/Test.json': { hello: 'Cześć {{name}}, {{count}} w {{ns}}', onlyPolish: 'Tylko tu' } })
addCatalogue('pl', { './sek/Test.json': { sent: 'Poszło do {{name}}. Sprawdź: {{name}}!' } })
addCatalogue('cz', { './sek/Test.json': { hello: 'Ahoj {{name}}' }, './sek/wartosc.json': { urlop: 'Dovolená' } })
afterEach(() => switchLanguage('pl'))

test.each([
  [null, 'de-AT', 'de'],
  [null, 'cs-CZ', 'en'],
  [null, undefined, 'pl'],
  ['cz', 'de', 'cz'],
  ['ja', 'FR', 'fr'],
])('stored %s and a browser in %s start in %s', (stored, browser, language) => {
  expect(chooseStartLanguage(stored, browser)).toBe(language)
})

test('values are inserted as they are, whatever they are called or hold', () => {
  const values = { name: '<b>$t(sek.Test.onlyPolish) {{ns}}', count: 2, ns: 'biurze' }
  expect(translate('sek.Test.hello', values)).toBe('Cześć <b>$t(sek.Test.onlyPolish) {{ns}}, 2 w biurze')
})

test('a sentence ends once after a value that ends in a full stop', () => {
  const values = { name: 'Lipowa sp. z o.o.' }
  expect(translate('sek.Test.sent', values)).toBe('Poszło do Lipowa sp. z o.o. Sprawdź: Lipowa sp. z o.o.!')
  const pair = { k: 'sek.Test.gone', pl: 'Poszło do {{name}}.' }
  expect(translateKeyPair(pair, values)).toBe('Poszło do Lipowa sp. z o.o.')
})

test('another language falls back on Polish', () => {
  expect(translateInto('cz', 'sek.Test.hello', { name: 'Ewa' })).toBe('Ahoj Ewa')
  switchLanguage('cz')
  expect([translate('sek.Test.onlyPolish'), intlLocale()]).toEqual(['Tylko tu', 'cs'])
})

test('a stored value is lower-cased for a sentence only in Polish', () => {
  expect(translateStoredValue('Urlop', { male: true })).toBe('urlop')
  switchLanguage('cz')
  expect(translateStoredValue('Urlop', { male: true })).toBe('Dovolená')
  expect(translateStoredValue('Własny powód')).toBe('Własny powód')
})

import { expect, test } from 'vitest'
import { listaTowarzystw, normalizujTowarzystwo, toSamoTowarzystwo } from './insurers'

test.each([
  ['TU Allianz Polska S.A.', 'allianz'],
  ['Towarzystwo Ubezpieczeń i Reasekuracji WARTA S.A.', 'warta'],
  ['Link-4', 'link4'],
  ['Nationale-Nederlanden TU S. A.', 'nn'],
  ['TUW Pocztowe', 'pocztowe tuw'],
  ['STU Ergo Hestia SA', 'ergo hestia'],
  ['PZU Życie SA', 'pzu'],
  ['Powszechny Zakład Ubezpieczeń na Życie S.A.', 'pzu'],
  ['TUnŻ „WARTA” S.A.', 'warta'],
  ['Generali Życie T.U. S.A.', 'generali'],
  ['Compensa TU S.A. Vienna Insurance Group', 'compensa'],
  ['Modrzew Ubezpieczenia', 'modrzew ubezpieczenia'],
  ['Saltus', 'saltus'],
])('%s is %s', (name, key) => {
  expect(normalizujTowarzystwo(name)).toBe(key)
})

test('two names without a key are not one insurer', () => {
  expect(toSamoTowarzystwo('TU', '')).toBe(false)
})

test("the agent's own insurers come first and are not offered twice", () => {
  const names = listaTowarzystw('pzu; Agro')
  expect(names.slice(0, 3)).toEqual(['pzu', 'Agro', 'Allianz'])
  expect(names).not.toContain('PZU')
})

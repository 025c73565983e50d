import { afterEach, expect, test } from 'vitest'
import {
  aiLanguageRule,
  isSensitive,
  maskSensitiveData,
  parseAiJson,
  promptLanguageSuffix,
  stripSpacedDashes,
} from './aiText'
import { switchLanguage } from '../texts/text'

afterEach(() => switchLanguage('pl'))

test.each([
  [undefined, '\n\nJĘZYK: Odpowiadaj wyłącznie po polsku. Używaj'],
  ['', '\n\nJĘZYK: Odpowiadaj wyłącznie po polsku.'],
  ['de', 'ISO code "de".'],
  ['Respond in English...', '(MANDATORY): Respond in English. Every'],
])('the language rule for %j', (instruction, part) => {
  expect(aiLanguageRule(instruction)).toContain(part)
})

test('a language without its own sentence is named by its code, not answered in Polish', () => {
  expect(promptLanguageSuffix('JSON keys')).toBe('')
  switchLanguage('de')
  expect(promptLanguageSuffix('JSON keys')).toMatch(/ISO code "de".*exactly as they are: JSON keys\.$/)
})

test.each([
  ['Choruje na CUKRZYCĘ, bierze leki.', '# na #, bierze #.'],
  ['Ma złamane biodro, jest na lekach, leczył się na serce', 'Ma #, jest na #, # na serce'],
  ['Brak raka, Kraków, obciążenie', 'Brak #, Kraków, obciążenie'],
  ['Żona w ciąży po invitro', 'Żona w # po #'],
  ['Ma poglądy  polityczne i związki zawodowe', 'Ma # i #'],
  ['Jest chory, śpiewa chorał', 'Jest #, śpiewa chorał'],
  ['Po zawale, białaczka syna, w trakcie chemii', 'Po #, # syna, w #'],
  ['Jest świadkiem Jehowy, świadek Jehowy', 'Jest #, #'],
  ['Operator koparki, zabiegany, chemik, udaremnił', 'Operator koparki, zabiegany, chemik, udaremnił'],
  ['Asystentka pyta o poważne zachorowanie', 'Asystentka pyta o poważne zachorowanie'],
  ['Złamał sobie prawą nogę, ręka mu złamana, skręcona kostka', '#, #, #'],
  ['Wstrząśnienie mózgu, uraz głowy i złamanie', '# mózgu, # głowy i #'],
  ['Zwichnięcie, poparzenie ręki', '#, # ręki'],
  ['Zapalenie płuc, połamał nogi i żebra, leży na OIOM-ie, był na SOR', '# płuc, # i #, leży na #-ie, był na #'],
  ['po zabiegach, przed zabiegiem', 'po #, przed #'],
  ['Oparzył rękę, poparzyła się, sparzył dłonie', '# rękę, # się, #'],
  ['Po amputacji, krwotok z nosa', 'Po #, # z nosa'],
  ['Jest w gipsie, gips na lewej nodze, ręka zagipsowana', 'Jest #, #, #'],
  ...[
    'Złamane drzewo, złamany szlaban, złamanie przepisów, skręcona szafa',
    'Zapalenie się instalacji, zapalenie silnika, zapaleniec',
    'Czuje urazę, urażony, żeberka, żebrak, żebra grzejnika, sortownia',
    'Ściany z gipsu, płyty gipsowe, zagipsowana dziura, gips i kostka brukowa, sparzył się na akcjach',
    'Zabiega o klienta, stłuczka na parkingu, kostka brukowa, pęknięta rura pod kolankiem',
  ].map((readable) => [readable, readable]),
  ['Uzależnia decyzję od ceny, wujek uzależniony', 'Uzależnia decyzję od ceny, wujek #'],
])('sensitive words of "%s" are hidden', (text, masked) => {
  expect(maskSensitiveData(text)).toBe(masked.replaceAll('#', '[dane wrażliwe ukryte]'))
})

test.each([
  ['He broke his left leg and is in hospital', 'The door on the right hand side is broken, a pipe burst'],
  ['Er hat sich das Bein gebrochen', 'Das Rohr ist gebrochen, die Kiefer fiel auf das Auto'],
  ['Ze heeft haar arm gebroken', 'Alleen de ruit van de auto is gebroken'],
  ['Il s’est cassé la jambe en skiant', 'La poignée de la porte est cassée'],
  ['Și-a rupt piciorul la schi', 'Țeava s-a rupt și a inundat bucătăria'],
  ['Zlomil si nohu na lyžích', 'Vítr zlomil strom a ten spadl na auto'],
  ['Na ľade si vykĺbila členok', 'Vietor zlomil strom a ten spadol na auto'],
  ['Eltörte a lábát síelés közben', 'Eltört a cső a fürdőszobában'],
  ['Счупи си крака на ски', 'Счупена врата и откраднат лаптоп'],
  ['Έσπασε το πόδι του στο σκι', 'Έσπασε ο σωλήνας στην κουζίνα'],
  ['Se rompió la pierna esquiando', 'Se rompió el codo de la tubería hasta el techo'],
  ['Si è rotto la gamba sciando', 'Si è rotta anche la finestra'],
  ['Kayak yaparken bacağını kırdı', 'Boru kırıldı, mutfağı su bastı'],
])('what is said of health in another language is known: %s', (illness, damage) => {
  expect([isSensitive(illness), isSensitive(damage)]).toEqual([true, false])
})

test("spaced dashes go at any depth, except under the client's own keys", () => {
  const answer = { a: ['x – y', 'x–y', 3], b: { _own: 'x — y', c: 'x — y' } }
  expect(stripSpacedDashes(answer)).toEqual({ a: ['x, y', 'x–y', 3], b: { _own: 'x — y', c: 'x, y' } })
})

test.each([
  ['```json\n{"a":1}\n```', { a: 1 }],
  ['Oto wynik: {"a":{"b":2}} Pozdrawiam', { a: { b: 2 } }],
  ['{"a":"firma "Kos" dzwoni, \\"pilne\\"" }', { a: 'firma "Kos" dzwoni, "pilne"' }],
  ['[1,2]', [1, 2]],
])('the answer %j is read as JSON', (answer, value) => {
  expect(parseAiJson(answer)).toEqual(value)
})

test('an answer beyond repair throws', () => {
  expect(() => parseAiJson('{"a":"firma "Kos", dzwoni"}')).toThrow(SyntaxError)
})

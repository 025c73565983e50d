/*
 * Guards the text catalogues in three ways: the source code is searched for keys that Polish
 * lacks, each translation is held against Polish, and stored marks show which Polish texts have
 * changed since they were translated. The tables at the end try out the two checkers on small
 * samples, so a fault in a checker shows apart from a fault in the catalogues.
 */
import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { DEFAULT_LANGUAGE, SUPPORTED_LANGUAGES } from '@/core/texts/languages'
import { readCatalogue } from '../scripts/catalogueFiles'
import { markOf, textFaults } from '../scripts/textFaults'
import { missingKeys } from './checkTexts'
import translatedFrom from './translatedFrom.json'

const polish = readCatalogue('pl')
const marks: Record<string, string> = translatedFrom

/**
 * The names come back relative to each folder, so the folder is put in front to make them readable
 * from the project root. Test files are left out, as they hold missing keys on purpose.
 */
function sourceFiles(): string[] {
  return ['src', 'server', 'pages']
    .flatMap((folder) => readdirSync(folder, { recursive: true, encoding: 'utf8' }).map((name) => `${folder}/${name}`))
    .filter((file) => /\.tsx?$/.test(file) && !file.includes('.test.'))
}

test('the Polish catalogue has every text that the code looks up', () => {
  const missing = sourceFiles().flatMap((file) =>
    missingKeys(readFileSync(file, 'utf8'), polish).map((key) => `${file}: ${key}`),
  )
  // Joining the list before comparing it with an empty string makes a failure print every missing
  // key with its file.
  expect(missing.join('\n')).toBe('')
})

const translations = SUPPORTED_LANGUAGES.filter((language) => language !== DEFAULT_LANGUAGE)

test.each(translations)('%s says what Polish says', (language) => {
  expect(textFaults(language, polish, readCatalogue(language)).join('\n')).toBe('')
})

test('no Polish text was added or changed since all languages had it', () => {
  // A new key has no stored mark, so it counts as due just like a changed text.
  const due = Object.keys(polish).filter((key) => markOf(polish[key]) !== marks[key])
  // docs/texts.md tells how to bring them along.
  expect(due).toEqual([])
})

// The last column is the expected fault, and null means that the pair passes. A Polish name such
// as "Łucja" may stay in an English text, while "jeśli" may not.
test.each([
  ['Zostało: {{n}}', 'Left: {{n}}', null],
  ['Zostało: {{n}}', 'Left: {{m}}', 'placeholders, not n'],
  ['Dzień dobry {imie}', 'Hello {name}', 'tokens in single braces, not imie'],
  [' i ', 'and', 'blanks at the edges'],
  ['Raz\nDwa', 'One two', 'line breaks'],
  ['Klient', 'Клиент', 'letters of another language in "Клиент"'],
  ['50 zł od Łucji', '50 zł from Łucja', null],
  ['Zapisz', 'Save jeśli', 'letters of another language in "jeśli"'],
  ['Zapisz', undefined, 'missing'],
])('"%s" as "%s" is judged: %s', (source, text, fault) => {
  // An undefined text becomes an empty catalogue, which is how a missing translation is tried.
  const faults = textFaults('en', { 'app.x': source }, text === undefined ? {} : { 'app.x': text })
  expect(faults).toEqual(fault ? [`en app.x: ${fault}`] : [])
})

// In the third sample `useText()` has no section, so 'title' is looked up as it stands and is
// missing, while the compared 'a' isn't taken for a key. In the last, 'index.html' is passed over
// because no text has the namespace "index".
test.each([
  [`translate('app.yes'); translate('app.gone')`, ['app.gone']],
  [`const { t } = useText('sek.Box'); t('title'); t(open ? 'title' : 'closed', { kind: 'x' })`, ['sek.Box.closed']],
  [`const { t } = useText(); t(kind === 'a' ? 'app.yes' : 'title')`, ['title']],
  [`const text = section('sek.Box'); text('title'); text('other')`, ['sek.Box.other']],
  [`const labels = { a: 'app.yes', b: 'sek.Box.lost' }; const file = 'index.html'`, ['sek.Box.lost']],
])('the check finds what is missing in %s', (source, missing) => {
  expect(missingKeys(source, { 'app.yes': 'Tak', 'sek.Box.title': 'Tytuł' })).toEqual(missing)
})

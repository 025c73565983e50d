import { readdirSync, readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { type Catalogue, textsByFullKey } from '@/core/text'
import { missingKeys, placeholdersOf } from './checkTexts'

const catalogues = import.meta.glob<Catalogue>('./*/index.ts', { eager: true, import: 'default' })
const polish = textsByFullKey(catalogues['./pl/index.ts'])

function sourceFiles(): string[] {
  return ['src', 'server', 'pages']
    .flatMap((folder) => readdirSync(folder, { recursive: true, encoding: 'utf8' }).map((name) => `${folder}/${name}`))
    .filter((file) => /\.tsx?$/.test(file) && !file.includes('.test.'))
}

test('the Polish catalogue has every text that the code looks up', () => {
  const missing = sourceFiles().flatMap((file) =>
    missingKeys(readFileSync(file, 'utf8'), polish).map((key) => `${file}: ${key}`),
  )
  expect(missing.join('\n')).toBe('')
})

test('a translation has the placeholders of its Polish text', () => {
  const differing = Object.entries(catalogues).flatMap(([file, catalogue]) =>
    Object.entries(textsByFullKey(catalogue))
      .filter(([key, text]) => !(key in polish) || placeholdersOf(text) !== placeholdersOf(polish[key]))
      .map(([key]) => `${file}: ${key}`),
  )
  expect(differing).toEqual([])
})

test.each([
  [`translate('app.yes'); translate('app.gone')`, ['app.gone']],
  [`const { t } = useText('sek.Box'); t('title'); t(open ? 'title' : 'closed', { kind: 'x' })`, ['sek.Box.closed']],
  [`const { t } = useText(); t(kind === 'a' ? 'app.yes' : 'title')`, ['title']],
  [`const text = section('sek.Box'); text('title'); text('other')`, ['sek.Box.other']],
  [`const labels = { a: 'app.yes', b: 'sek.Box.lost' }; const file = 'index.html'`, ['sek.Box.lost']],
])('the check finds what is missing in %s', (source, missing) => {
  expect(missingKeys(source, { 'app.yes': 'Tak', 'sek.Box.title': 'Tytuł' })).toEqual(missing)
})

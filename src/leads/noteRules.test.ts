import { expect, test } from 'vitest'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { guessStatus, withNoAnswer } from './noteRules'

test.each([
  ['Umówiliśmy spotkanie u klienta w piątek', 'Kontakt', 'Umówiony'],
  ['spotkanie telefoniczne jutro', 'W obsłudze', 'Kontakt'],
  ['kolejne spotkanie w maju', 'Spotkanie odbyte', undefined],
  ['REZYGNACJA po spotkanie', 'Umówiony', 'Niezainteresowany'],
  ['zadzwonić jutro', 'Umówiony', undefined],
  ['', 'Nowy', 'W obsłudze'],
  ['rezygnacja z dodatku', 'Polisa sprzedana', undefined],
  ['spotkanie w piątek', 'strefa_wymiany', undefined],
])('"%s" on a lead in %s suggests %s', (note, status, guess) => {
  expect(guessStatus(note, { status })).toBe(guess)
})

const entry = (content: string) => makeHistoryEntry('status', content, 'anna@kelvo.example')
const story = 'Od tygodnia nie odbiera, bo jest za granicą. Wraca w maju.'

test.each([
  [[], ['nie odbiera']],
  [['Nie odbiera'], ['nie odbiera (Próba: 2)']],
  [
    ['Nie odbiera — ponowić kontakt (Próba: 3)', 'ok'],
    ['ok', 'nie odbiera (Próba: 4)'],
  ],
  [[story], [story, 'nie odbiera']],
])('one more unanswered call after %j', (before, after) => {
  expect(withNoAnswer(before.map(entry), entry('nie odbiera')).map(({ content }) => content)).toEqual(after)
})

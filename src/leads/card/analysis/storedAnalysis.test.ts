import { expect, test } from 'vitest'
import { readAnalysis, scoreTone, temperatureTone } from './storedAnalysis'

test.each([undefined, 'Klient jest zdecydowany.', '{"score": 8', '{bez cudzysłowów}', '[1]'])(
  '%s is plain text',
  (stored) => {
    expect(readAnalysis(stored)).toBeNull()
  },
)

test('fields of the wrong type come out as something that can be drawn', () => {
  const stored = JSON.stringify({
    score: '7',
    avoid: ['ceny', 'rabatów'],
    opener: { text: 'Dzień dobry' },
    cross_sell: 'NNW',
  })
  expect(readAnalysis(` ${stored}\n`)).toMatchObject({
    score: 7,
    avoid: 'ceny, rabatów',
    opener: '',
    cross_sell: ['NNW'],
    draft_sms: '',
  })
})

test.each([
  [8, '🔥 Gorący', 'success', 'danger'],
  [5, 'Heiß', 'warning', 'warning'],
  [4, 'Cold', 'neutral', 'info'],
])('the score %i and the temperature %s', (score, temperature, ...tones) => {
  expect([scoreTone(score), temperatureTone(temperature)]).toEqual(tones)
})

/*
 * Checks how a text is simplified for SMS, how many paid messages it makes, and that the ready
 * texts still fit into one once long names are filled in.
 */
import { expect, test } from 'vitest'
import { fillSmsText, readySmsText, smsScenarios } from './smsAutomations'
import { plainSmsText, smsCount } from './smsText'

test.each([
  ['Zażółć „gęślą” jaźń – Łódź…', 'Zazolc "gesla" jazn - Lodz...'],
  ['Grüße, señor İnce, Ștefan', 'Grüße, señor Ince, Stefan'],
  ['Γειά σας, Щерев и Йордан', 'Γειά σας, Щерев и Йордан'],
])('%s is sent as %s', (text, sent) => {
  expect(plainSmsText(text)).toBe(sent)
})

// While all letters are plain, one message holds 160 and € takes two places: 159 + 2 = 161, so two
// messages. A single ą lowers the limit to 70, and joined parts then hold 67 each, so 135 letters
// need three.
test.each([
  ['a'.repeat(160), 1],
  ['a'.repeat(161), 2],
  ['a'.repeat(159) + '€', 2],
  ['ą' + 'a'.repeat(69), 1],
  ['Щ'.repeat(71), 2],
  ['Щ'.repeat(135), 3],
])('%s counts as %i', (text, count) => {
  expect(smsCount(text)).toBe(count)
})

test.each(['Żaneta Święcka', 'Ηλίας Παπαδάκης'])('every ready Polish text to %s is one SMS', (full) => {
  const values = { agent: 'Małgorzata Wąsik', full, phone: '501 234 567' }
  const texts = smsScenarios.flatMap((scenario) =>
    (['formal_light', 'formal_strict'] as const).map((tone) => fillSmsText(readySmsText(scenario, tone), values)),
  )
  expect(texts.map(smsCount)).toEqual(texts.map(() => 1))
})

/*
 * Checks the voice command prompt as a string: the order of its parts, the date by the local
 * clock, and the intents and statuses it offers.
 */
import { expect, test } from 'vitest'
import { voiceCommandPrompt } from './voiceCommandPrompt'

/**
 * In a zone one hour ahead of UTC this is already 00:30 on 1 January 2027, so a date or year taken
 * from UTC would come out wrong.
 */
const afterMidnight = new Date('2026-12-31T23:30:00Z')

test('the language comes first, the day is the device’s, and the utterance stands last as it was said', () => {
  const prompt = voiceCommandPrompt('zapisz "Pod Różą" za $& zł', afterMidnight)
  expect(prompt).toMatch(/^⚠️ LANGUAGE OVERRIDE — CRITICAL: \s*JĘZYK/)
  expect(prompt).toContain('Today: piątek, 1 stycznia 2027 (2027-01-01), 00:30')
  expect(prompt).toContain('the current year, 2027')
  // `$&` has a special meaning in the replacement text of String.replace, so this fails if the
  // utterance is ever inserted that way.
  expect(prompt).toMatch(/AGENT UTTERANCE: "zapisz "Pod Różą" za \$& zł"$/)
})

test('the model is offered fifteen intents and the stored statuses, and learns nothing of the executor’s marks', () => {
  const prompt = voiceCommandPrompt('cokolwiek', afterMidnight)
  // One line for each key of intentDefinitions, so adding an intent changes this number.
  expect(prompt.match(/^- [A-Z_]+: /gm)).toHaveLength(15)
  expect(prompt).toContain('"Spotkanie odbyte", "Polisa sprzedana", "Niezainteresowany", never translated')
  expect(prompt).not.toMatch(/NIESTANDARDOWY|__|undefined/)
})

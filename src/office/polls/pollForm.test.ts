/*
 * Pins how a free hour is placed among the options of a poll, and which contact rows count as
 * lacking an address.
 */
import { expect, test } from 'vitest'
import { emptyDateTime, lacksAddress, withFreeWindow } from './pollForm'

const at = (time: string) => ({ date: '2026-03-10', time })
const free = at('12:00')

// A row with a date but no time counts as unfilled and is replaced whole; with four full rows the
// free hour is left out.
test.each([
  [
    [emptyDateTime, emptyDateTime],
    [free, emptyDateTime],
  ],
  [
    [at('9:00'), at('')],
    [at('9:00'), free],
  ],
  [
    [at('9:00'), at('10:00')],
    [at('9:00'), at('10:00'), free],
  ],
  [
    [at('9:00'), at('10:00'), at('11:00'), at('13:00')],
    [at('9:00'), at('10:00'), at('11:00'), at('13:00')],
  ],
])('a free hour goes into %j', (options, filled) => {
  expect(withFreeWindow(options, free)).toEqual(filled)
})

test.each([
  ['', '', false],
  ['Jan', ' jan@firma.pl ', false],
  ['Jan', '', true],
  ['', 'jan@', true],
])('whether "%s" at "%s" cannot be asked: %s', (name, email, isLacking) => {
  expect(lacksAddress({ name, email })).toBe(isLacking)
})

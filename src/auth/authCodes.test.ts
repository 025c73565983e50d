/*
 * Pins down the pure helpers for one-time codes with tables of inputs and expected results, mostly
 * at the edges: foreign digits, exact time limits, empty values and unknown errors.
 */
import { expect, test } from 'vitest'
import { AuthError } from '@/core/people/accountWords'
import {
  buildOtpauthUri,
  classifyAuthError,
  groupTotpSecret,
  isWithinMinutes,
  normalizeCodeDigits,
  secondsUntil,
} from './authCodes'

// An undefined maximum takes the default of six, which is why the seventh digit of the first case
// is dropped.
test.each([
  ['١٢٣ ٤٥٦٧', undefined, '123456'],
  ['۹۸۷-۰۱۲', undefined, '987012'],
  ['Kod: 12 34 5', undefined, '12345'],
  [null, undefined, ''],
  ['123456', 4, '1234'],
])('the code %s', (typed, maximum, digits) => {
  expect(normalizeCodeDigits(typed, maximum)).toBe(digits)
})

// The second key fills its last group exactly and must not end in a space.
test.each([
  ['ab cdef ghij', 'ABCD EFGH IJ'],
  ['abcdefgh', 'ABCD EFGH'],
])('the key %s is shown as %s', (key, shown) => {
  expect(groupTotpSecret(key)).toBe(shown)
})

// Four minutes to the second still counts as recent, and one second more does not. Past times give
// 0, 60.9 seconds are rounded down to 60, and an unreadable time gives false and null.
test.each([
  ['2026-09-16T09:56:00Z', true, 0],
  ['2026-09-16T09:55:59Z', false, 0],
  ['2026-09-16T10:01:00.900Z', true, 60],
  ['kiedyś', false, null],
])('seen from ten o’clock, %s', (time, isRecent, seconds) => {
  const now = Date.parse('2026-09-16T10:00:00Z')
  expect([isWithinMinutes(time, now), secondsUntil(time, now)]).toEqual([isRecent, seconds])
})

// The first case leaves the issuer out to get the default; the second gives an empty algorithm,
// zero and NaN, which must fall back as well.
test.each([
  [
    { klucz: 'ab cd', konto: ' a+b@biuro.pl ', algorytm: 'sha256', cyfry: 8, okres: 60 },
    'KELVO:a%2Bb%40biuro.pl?secret=ABCD&issuer=KELVO&algorithm=SHA256&digits=8&period=60',
  ],
  [
    { klucz: 'ABCD', konto: '', wydawca: 'A & B', algorytm: '', cyfry: 0, okres: Number.NaN },
    'A%20%26%20B:A%20%26%20B?secret=ABCD&issuer=A%20%26%20B&algorithm=SHA1&digits=6&period=30',
  ],
])('the address for the authenticator app', (parts, rest) => {
  expect(buildOtpauthUri(parts)).toBe(`otpauth://totp/${rest}`)
})

test.each([
  [new AuthError('auth/invalid-verification-code'), 'zlyKod'],
  ['auth/missing-multi-factor-session', 'wygaslo'],
  ['auth/wrong-password', 'inny'],
  [undefined, 'inny'],
])('%s belongs to the class %s', (failure, kind) => {
  expect(classifyAuthError(failure)).toBe(kind)
})

/*
 * Checks that version parts compare as numbers and that a missing part counts as zero.
 */
import { expect, test } from 'vitest'
import { isNewerVersion } from './appVersion'

test.each([
  ['3.67.10', '3.67.9', true],
  ['3.67.1', '3.67', true],
  ['4', '3.99.99', true],
  ['3.67.0', '3.67', false],
  ['3.9', '3.10', false],
])('%s is newer than %s: %s', (a, b, isNewer) => {
  expect(isNewerVersion(a, b)).toBe(isNewer)
})

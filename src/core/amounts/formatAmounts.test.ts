/*
 * Runs each formatter on one amount and compares the exact text, non-breaking blanks included.
 */
import { expect, test } from 'vitest'
import {
  formatAmount2,
  formatKwotyZl,
  formatMoney,
  formatProcentu,
  kwotaTysiace,
  kwotaZl,
  shortMoney,
  zmianaProcentowa,
} from './formatAmounts'

// 999.999 is rounded before its grosze are looked for, so it reads as a whole 1 000; -0.2 must not
// come out as "-0".
test.each([
  [kwotaZl, 1480.4, '1\u00a0480\u00a0zł'],
  [kwotaZl, -0.2, '0\u00a0zł'],
  [kwotaZl, null, '0\u00a0zł'],
  [formatMoney, 1480, '1\u00a0480,00\u00a0PLN'],
  [shortMoney, 128_480.5, '128\u00a0480,50\u00a0zł'],
  [shortMoney, 999.999, '1\u00a0000\u00a0zł'],
  [shortMoney, null, ''],
  [formatKwotyZl, 1234.5, '1 234,50 zł'],
  [formatAmount2, NaN, '0.00'],
  [kwotaTysiace, 1540, '1.5 tys.'],
  [kwotaTysiace, 12_400, '12 tys.'],
  [formatProcentu, 12.5, '12,5%'],
  [zmianaProcentowa, 0, '+0%'],
  [zmianaProcentowa, null, '—'],
] as const)('%o writes %d as "%s"', (formatter, amount, text) => {
  expect(formatter(amount)).toBe(text)
})

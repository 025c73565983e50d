import { expect, test } from 'vitest'
import {
  formatAmount2,
  formatKwotyZl,
  formatMoney,
  formatPln,
  formatPlnIfNumber,
  formatProcentu,
  kwotaTysiace,
  kwotaZl,
  kwotaZlGrosze,
  zmianaProcentowa,
} from './formatAmounts'

test.each([
  [kwotaZl, 12_344.5, '12\u00a0345 zł'],
  [kwotaZl, -0.2, '0 zł'],
  [kwotaZl, null, '0 zł'],
  [kwotaZlGrosze, 12.5, '12,50 zł'],
  [formatMoney, 1480, '1\u00a0480,00\u00a0PLN'],
  [formatKwotyZl, 1234.5, '1 234,50 zł'],
  [formatKwotyZl, 999.999, '1 000 zł'],
  [formatPln, 1.2346, '1,23 zł'],
  [formatPln, null, ''],
  [formatPlnIfNumber, 1.2346, '1,235 zł'],
  [formatAmount2, NaN, '0.00'],
  [kwotaTysiace, 1540, '1.5 tys.'],
  [kwotaTysiace, 12_400, '12 tys.'],
  [formatProcentu, 12.5, '12,5%'],
  [zmianaProcentowa, 0, '+0%'],
  [zmianaProcentowa, null, '—'],
] as const)('%o writes %d as "%s"', (formatter, amount, text) => {
  expect(formatter(amount)).toBe(text)
})

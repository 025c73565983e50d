// By what two policies are told to be one.
import { foldForMatch } from '../texts/foldText'
import { readMoney } from '../amounts/readAmounts'
import type { Policy } from '../records/policy'
import { msPerDay } from '../time/days'
import { dataIsoZTekstu } from '../time/readTimes'
import { normalizujTowarzystwo } from './insurers'

export interface PolicyTerms {
  /** Empty unless it has a digit: many write "w trakcie". */
  number: string
  insurer: string
  product: string
  start: string
  end: string
  premium: number | null
}

export function termsOf(policy: Policy): PolicyTerms {
  const number = String(policy.number ?? '').replace(/[\s/.-]/g, '')
  return {
    number: /\d/.test(number) ? number.toLowerCase() : '',
    insurer: normalizujTowarzystwo(policy.insurer),
    product: foldForMatch(policy.product),
    start: dataIsoZTekstu(policy.startDate),
    end: dataIsoZTekstu(policy.endDate),
    premium: readMoney(policy.premium),
  }
}

/** The next year's policy often keeps the number. */
const nextYearMs = 350 * msPerDay

export function areSameTerms(one: PolicyTerms, other: PolicyTerms): boolean {
  return one.number && one.number === other.number ? !isYearApart(one, other) : likenessOf(one, other) > 0
}

export function daysApart(one: PolicyTerms, other: PolicyTerms): number {
  const distances = (['start', 'end'] as const).map((day) => Math.abs(Date.parse(one[day]) - Date.parse(other[day])))
  return distances.find((distance) => !Number.isNaN(distance)) ?? 0
}

export function isYearApart(one: PolicyTerms, other: PolicyTerms): boolean {
  return daysApart(one, other) >= nextYearMs
}

/** The highest likeness. */
export const mostAlike = 6.5

/**
 * For policies of which one has no number: 0 when they differ, else the more the surer. Insurer and days must agree, and
 * the premium or the product; whatever one side lacks agrees.
 */
export function likenessOf(one: PolicyTerms, other: PolicyTerms): number {
  if (one.number && other.number) return 0
  const insurer = agree(one.insurer, other.insurer)
  const start = agree(one.start, other.start)
  const end = agree(one.end, other.end)
  const premium = agree(one.premium, other.premium)
  const product = agree(one.product, other.product)
  if (Math.min(insurer, start, end) < 0 || Math.max(premium, product) < 0) return 0
  const surer = insurer + start + end + 2 * premium + product
  return surer > 0 ? surer + (one.number || other.number ? 0 : 0.5) : 0
}

function agree<Value>(one: Value, other: Value): number {
  return !one || !other ? 0 : one === other ? 1 : -1
}

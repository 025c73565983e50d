// What the sale window holds, and the rules by which one entry moves another.
import { isIsoDay } from '@/core/time/days'
import { opcjaInne } from '@/core/policies/insurers'
import { endOfCover, paymentsPerYear, pendingPolicyNumber, usualFrequency } from '@/core/policies/policies'
import { policyCategoryLabel } from '@/core/policies/policyCategories'
import { categoryOfProduct } from '@/core/policies/productCategory'
import { readMoney } from '@/core/amounts/readAmounts'
import { birthDay } from '@/core/time/readTimes'
import type { PaymentFrequency, PolicyCategoryId } from '@/core/records/policy'
import type { SaleDetails } from '@/core/records/sale'
import { translate } from '@/core/texts/text'
import { dzisIso } from '@/core/time/today'

export interface SaleForm {
  /** One payment. */
  amount: string
  frequency: PaymentFrequency
  /** Somebody has pressed it, so that no kind changes it. */
  isFrequencyPressed?: boolean
  category?: PolicyCategoryId
  /** A name from the list, or `opcjaInne`. */
  insurer: string
  otherInsurer: string
  product: string
  /** So many years, up to an age, or up to an end date that was set by hand. */
  duration: number | 'age' | 'manual'
  age: string
  startDate: string
  endDate: string
  policyNumber: string
  note: string
  consent?: boolean
  /** The ends that it does not renew, as the window has named them. */
  notRenewed?: string
}

export function newSaleForm(soldCategories: readonly PolicyCategoryId[], today = dzisIso()): SaleForm {
  return {
    amount: '',
    frequency: 'monthly',
    insurer: '',
    otherInsurer: '',
    product: '',
    duration: 1,
    age: '',
    startDate: today,
    endDate: endOfCover(today, 1),
    policyNumber: '',
    note: '',
    ...(soldCategories.length === 1 && categoryChoice(soldCategories[0])),
  }
}

export function categoryChoice(category: PolicyCategoryId, form?: SaleForm): Pick<SaleForm, 'category' | 'frequency'> {
  return { category, frequency: form?.isFrequencyPressed ? form.frequency : usualFrequency(category) }
}

/** The end stays where it cannot be worked out. One digit of an age is taken as unfinished. */
export function withEndDate(form: SaleForm, birthdate: string | undefined): SaleForm {
  const { duration, age, startDate } = form
  const from = duration === 'age' ? birthDay(birthdate) : startDate
  if (duration === 'manual' || !isIsoDay(from) || (duration === 'age' && age.length < 2)) return form
  return { ...form, endDate: endOfCover(from, duration === 'age' ? Number(age) : duration) }
}

export function annualTotal({ amount, frequency }: SaleForm): number {
  return (readMoney(amount) ?? 0) * paymentsPerYear(frequency)
}

export type SaleErrors = Partial<Record<keyof SaleForm, string | false>>

export function saleErrors({ amount, insurer, otherInsurer, startDate, endDate }: SaleForm): SaleErrors {
  const missing = translate('addLead.fillIn')
  const endsTooEarly = endDate < startDate && translate('sek.SalesSuccessModal.koniecPrzedStartem')
  return {
    amount: (readMoney(amount) ?? -1) < 0 && translate('sek.SalesSuccessModal.wpiszSkladke'),
    insurer: !insurer && translate('sek.SalesSuccessModal.wybierzTowarzystwo'),
    otherInsurer: insurer === opcjaInne && !otherInsurer.trim() && missing,
    startDate: !startDate && missing,
    endDate: endDate ? endsTooEarly : missing,
  }
}

/** A policy without a kind counts as life insurance, and would renew no car. */
function categoryOf({ category, product }: SaleForm): PolicyCategoryId | undefined {
  if (category) return category
  const told = categoryOfProduct(product)
  return told === 'other' ? undefined : told
}

export function saleDetailsOf(form: SaleForm): SaleDetails {
  const { startDate, endDate } = form
  const category = categoryOf(form)
  return {
    amount: annualTotal(form).toFixed(2),
    // As it was typed, without a currency or a second figure.
    monthlyAmount: /\d[\d.,\s]*/.exec(form.amount)?.[0].trim() ?? '',
    paymentFrequency: form.frequency,
    policyCategory: category,
    insurer: form.insurer === opcjaInne ? form.otherInsurer.trim() : form.insurer,
    product: form.product.trim() || (category ? policyCategoryLabel(category) : ''),
    policyNumber: form.policyNumber.trim() || pendingPolicyNumber,
    startDate,
    endDate,
    durationLabel: durationLabel(form),
    strategicNotes: form.note,
    zgodaKontakt: form.consent,
  }
}

function durationLabel({ duration, age, endDate }: SaleForm): string {
  if (typeof duration === 'number') return `${duration} lat(a)`
  return duration === 'age' && age ? `Do wieku: ${age} lat` : `do ${endDate}`
}

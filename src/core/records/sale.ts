import type { PaymentFrequency, PolicyCategoryId } from './policy'

/** What the sale window has collected. */
export interface SaleDetails {
  /** The annual total, with two decimals. */
  amount: string
  /** One payment as typed, whatever the frequency. */
  monthlyAmount: string
  paymentFrequency: PaymentFrequency
  policyCategory?: PolicyCategoryId
  insurer: string
  product: string
  policyNumber: string
  startDate: string
  endDate: string
  durationLabel: string
  strategicNotes: string
  /** The seller has said so of a sale that was taken for a renewal. */
  renewsNothing?: boolean
  /** Missing when the client was not asked. */
  zgodaKontakt?: boolean
}

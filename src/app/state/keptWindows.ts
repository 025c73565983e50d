// What the device keeps of each window that opens again with the next page.
import type { MeetingForm, OutcomeRequest, QuickCalendarForm } from '@/leads/emptyForms'
import type { SaleForm } from '@/leads/sale/saleForm'

export interface KeptOutcome {
  request: OutcomeRequest
  text: string
}

export interface KeptMeeting {
  form: MeetingForm
}

export interface KeptEntry {
  /** What the window had opened with. */
  opened: QuickCalendarForm
  form: QuickCalendarForm
}

export interface KeptSale {
  form: SaleForm
  /** How many policies he had then: with one more the sale was stored, though its page has not heard of it. */
  policies: number
}

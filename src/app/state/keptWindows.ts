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
  /** The same sale made since is this one, though its page has not heard of it. */
  openedAt: string
}

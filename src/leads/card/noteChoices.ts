// What the note panel offers beside its text field.

export const saleChipId = 'sold'

/** The id is what `activeNoteType` takes; the sale chip opens a window instead. */
export const statusChips = [
  { id: 'handling_status', labelKey: 'leadCard.statusInProgress' },
  { id: 'contact_status', labelKey: 'leadCard.statusContact' },
  { id: 'meeting_status', labelKey: 'leadCard.statusMeeting' },
  { id: 'no_contact', labelKey: 'leadCard.statusNoContact', look: 'bg-nocontact-bg text-nocontact-fg' },
  { id: 'meeting_done', labelKey: 'leadCard.statusMeetingDone' },
  { id: saleChipId, labelKey: 'leadCard.statusSold' },
  { id: 'not_interested', labelKey: 'leadCard.statusNotInterested', look: 'bg-lost-bg text-lost-fg' },
  { id: 'custom_status', labelKey: 'leadCard.statusCustom' },
]

export const resignReasons = [
  { value: '', labelKey: 'leadCard.selectResignReason' },
  { value: 'cheaper', labelKey: 'leadCard.reasonCheaper' },
  { value: 'total', labelKey: 'leadCard.reasonNotInterested' },
  { value: 'now', labelKey: 'leadCard.reasonNoTime' },
]

export const noteTemplates = [
  { textKey: 'app.tmplNoAnswer' },
  { textKey: 'app.tmplOfferSent' },
  { textKey: 'app.tmplOtherTime', plansMeeting: true },
  { textKey: 'app.tmplInterested' },
  { textKey: 'app.tmplNotInterested' },
]

/** What stands before the dash, whichever dash the translation uses. */
export function templateCaption(text: string): string {
  return text.split(/ [—-] /)[0]
}

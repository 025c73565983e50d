import type { Translate } from '@/core/text'

/** From the client's card the code is stored, not its text. */
export const complaintReasons = new Map([
  ['deaf', 'app.rejectionDeaf'],
  ['wrong_number', 'app.rejectionWrongNumber'],
  ['no_form', 'app.rejectionNoForm'],
  ['other_agent', 'app.rejectionOtherAgent'],
  ['other', 'app.rejectionOther'],
])

/** The purchases screen stores the text itself. */
export function complaintReasonText(t: Translate, reason = ''): string {
  const key = complaintReasons.get(reason)
  return key ? t(key) : reason
}

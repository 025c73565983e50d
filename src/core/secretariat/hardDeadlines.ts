// What the office must not miss.
import { toLowerTrimmed } from '../contact/emails'
import type { HardDeadline } from '../records/hardDeadline'
import { translate } from '../texts/text'
import type { Moment } from '../time/readTimes'
import { nowIso } from '../time/today'
import { UserError } from '../texts/userError'

/** Reminders go out so many days before the date. */
const deadlineReminderDays = [30, 14, 7, 3, 1]

type Said = 'title' | 'date' | 'consequence' | 'kind' | 'ownerUid' | 'ownerEmail'
type MayBeSaid = 'orgId' | 'ownerName' | 'leadId' | 'leadName' | 'notes' | 'steps' | 'wpisId'

export interface NewHardDeadline extends Pick<HardDeadline, Said>, Partial<Pick<HardDeadline, MayBeSaid>> {
  actorEmail: string
}

/** Refuses a deadline of which nobody could tell what it is, when it is or why it matters. */
export function newHardDeadline(said: NewHardDeadline, now: Moment = Date.now()): HardDeadline {
  const [title, consequence] = [said.title.trim(), said.consequence.trim()]
  if (!title) throw new UserError(translate('sek.secretariatService.podajJakiToTermin'))
  if (!said.date) throw new UserError(translate('sek.secretariatService.podajDateTerminu'))
  if (!consequence) throw new UserError(translate('sek.secretariatService.napiszCoSieStanieJesliTen'))
  return {
    orgId: said.orgId ?? '',
    ownerUid: said.ownerUid,
    ownerEmail: toLowerTrimmed(said.ownerEmail),
    ownerName: said.ownerName ?? '',
    leadId: said.leadId || null,
    leadName: said.leadName ?? '',
    title,
    kind: said.kind,
    date: said.date,
    consequence,
    notes: (said.notes ?? '').trim(),
    steps: said.steps?.length ? said.steps : deadlineReminderDays,
    remindersSent: [],
    status: 'active',
    createdAt: nowIso(now),
    createdBy: toLowerTrimmed(said.actorEmail),
    closedAt: null,
    closedBy: null,
    closeNote: '',
    ...(said.wpisId && { wpisId: said.wpisId }),
  }
}

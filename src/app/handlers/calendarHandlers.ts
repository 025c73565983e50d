// What the calendar, the task centre, the card and the secretariat do with a calendar item.
import type { BlockChange } from '@/core/time/calendarBlocks'
import { userPath } from '@/core/database/paths'
import type { LeadWriter } from '@/core/leads/leadPermissions'
import type { CalendarItem, PlannedEvent } from '@/core/records/calendar'
import type { SecretariatRequest } from '@/core/records/secretariat'
import { translate } from '@/core/texts/text'
import { isConfirmed } from '@/ui/confirmRequest'
import { formatRecentTerm, termText } from '@/core/time/formatDates'
import { standsAs, type Term } from '@/core/time/term'
import { takenBy } from '@/core/time/takenTime'
import { errorMessage, failureText } from '@/core/texts/userError'
import {
  addCalendarEntries,
  calendarEntryPath,
  defaultStartTime,
  moveAppointment,
  ownTaskTopic,
  removeCalendarEntry,
} from '@/leads/meetings/calendarEntries'
import { movedToDay } from '@/leads/meetings/calendarSeries'
import { type Invitable, refusedBooking } from '@/leads/meetings/calendarConflicts'
import { takenLabel } from '@/leads/meetings/takenTerms'
import { endOwnReminders } from '@/leads/contact/calls'
import { closedOutcome, emptyQuickCalendar } from '@/leads/emptyForms'
import { fetchFullLead, setMeetingConfirmed } from '@/leads/leadData'
import { formOf } from '@/leads/meetings/formOf'
import { othersCalendar } from '@/leads/meetings/saveMeeting'
import { openMeetingAgain } from '@/leads/meetings/saveTaskResult'
import { movedTo, refuseMove } from '@/secretariat/requests'
import { arrayRemove, arrayUnion, db, runBatch, updateDocument } from '@/platform/database'
import type { Root } from '../root'

type Opener = Pick<Root, 'setQuickCalendarData' | 'setIsQuickCalendarModalOpen'>
type Writer = Pick<Root, 'setAiToast'> & { user: Pick<Root['user'], 'uid' | 'email' | 'orgId'> }

const plannerReminderMinutes = 30

/** Whose calendar a window writes into, where the person may think of another: while he looks at a colleague's too. */
export function calendarToName(
  root: Pick<Root, 'user' | 'getDisplayName' | 'actingAs' | 'isActuallyAdminMode' | 'selectedAgentFilter'>,
  owner: string,
): string {
  const { actingAs, isActuallyAdminMode, selectedAgentFilter, getDisplayName } = root
  const looksElsewhere = !!actingAs || (isActuallyAdminMode && selectedAgentFilter !== 'all')
  return looksElsewhere
    ? translate('calendar.inCalendarOf', { kto: getDisplayName(owner) })
    : othersCalendar(root, owner)
}

/** A new entry without a client. */
export function openNewCalendarEntry(deps: Opener, date: string, time = defaultStartTime): void {
  deps.setQuickCalendarData({ ...emptyQuickCalendar, date, time })
  deps.setIsQuickCalendarModalOpen(true)
}

export function openMeetingEdit(deps: Opener, item: CalendarItem): void {
  // Saving reserved time would store its placeholder over the owner's text.
  if (item._rodoBusy) return
  deps.setQuickCalendarData(formOf(item))
  deps.setIsQuickCalendarModalOpen(true)
}

/** For the secretariat's lists, whose items hold only a part of a lead's meeting. */
export async function openFullMeetingEdit(deps: Opener & Pick<Root, 'maskLead'>, item: CalendarItem): Promise<void> {
  const { leadId } = item
  if (!leadId || item.isGlobalEvent) return openMeetingEdit(deps, item)
  const lead = await fetchFullLead(db, leadId).then(
    (stored) => stored && deps.maskLead(stored),
    (error: unknown) => console.warn('[Sekretariat] pełny termin niedostępny:', errorMessage(error)),
  )
  const meeting = lead?.meetings.find(({ id }) => id === item.id)
  openMeetingEdit(deps, meeting ? { ...meeting, leadId, leadName: item.leadName || lead?.name } : item)
}

/** From the question about a task's result to moving that task instead. */
export function rescheduleOutcomeItem(
  deps: Opener & Pick<Root, 'outcomeModal' | 'setOutcomeModal' | 'globalEvents' | 'openedLeads' | 'leads' | 'maskLead'>,
): void {
  const { leadId, meetingId } = deps.outcomeModal
  const isMeant = ({ id }: { id: string }) => id === meetingId
  deps.setOutcomeModal(closedOutcome)

  if (!leadId) {
    const entry = deps.globalEvents.find(isMeant)
    return entry && openMeetingEdit(deps, entry)
  }
  const found = deps.openedLeads[leadId] ?? deps.leads.find(({ id }) => id === leadId)
  const lead = found && deps.maskLead(found)
  const meeting = lead?.meetings.find(isMeant)
  if (meeting) openMeetingEdit(deps, { ...meeting, leadId, leadName: lead.name })
}

export function reportFailure(
  { setAiToast }: Pick<Root, 'setAiToast'>,
  tag: string,
  error: unknown,
  sentence: string,
): void {
  console.error(tag, error)
  setAiToast({ type: 'error', message: failureText(error, sentence) })
}

type Mover = Pick<Root, 'takenTime' | 'requestConfirm'> & Writer & { crmUsers: readonly Invitable[] }

export async function handleEventDrop(deps: Mover, item: CalendarItem, date: string): Promise<void> {
  if (!item.id || item._rodoBusy || !(await hasTimeFor(deps, { ...item, ...movedToDay(item, date) }))) return
  try {
    await moveAppointment(db, item, movedToDay(item, date))
    deps.setAiToast({ type: 'success', message: translate('app.toastTaskMoved') })
  } catch (error) {
    reportFailure(deps, '🔴 Błąd przenoszenia:', error, translate('app.toastDateSaveError'))
  }
}

/** Where it is moved to: blocked hours refuse what others put there, and over something else he is asked first. */
async function hasTimeFor(deps: Mover, item: CalendarItem): Promise<boolean> {
  const owner = item.user || deps.user.email
  const refusal = refusedBooking(deps.crmUsers, deps.user.email, owner, item)
  if (refusal) {
    deps.setAiToast({ type: 'error', message: refusal })
    return false
  }
  const others = deps.takenTime.filter(({ id }) => id !== item.id)
  const taken = takenBy(others, owner, item)
  if (!taken) return true
  const termin = formatRecentTerm({ date: item.date ?? '', time: item.time ?? '' }).trim()
  const values = { termin, co: takenLabel(taken), tytul: item.leadId ? item.leadName : takenLabel(item) }
  return isConfirmed(deps.requestConfirm, translate('quickCapture.confirmOverlap', values))
}

/** Whoever stands in for a colleague is asked about clients whom he may not open. */
export function isOthersClient({ leadsLoaded, leads }: Pick<Root, 'leadsLoaded' | 'leads'>, leadId: string): boolean {
  return leadsLoaded && !leads.some(({ id }) => id === leadId)
}

/** Whether the adviser may say yes to a new time: he is asked as if he moved the appointment there himself. */
export async function mayAgree(
  deps: Mover & Pick<Root, 'leads'>,
  { kind, leadId, meetingId, proposal, replaces }: SecretariatRequest,
): Promise<boolean> {
  const lead = deps.leads.find(({ id }) => id === leadId)
  const meeting = lead?.meetings.find(({ id }) => id === meetingId)
  if (kind !== 'reschedule' || !proposal?.date || !lead || !meeting) return true
  const moved = movedTo(meeting, proposal.date, proposal.time)
  refuseMove(meeting, moved)
  const { date, time } = moved
  // Somebody has moved it since she asked.
  if (!standsAs(meeting, replaces) && !standsAs(meeting, { date, time })) {
    const values = { termin: termText(meeting), nowy: termText(moved) }
    if (!(await isConfirmed(deps.requestConfirm, translate('sek.secretariatService.maInnyTermin', values))))
      return false
  }
  return hasTimeFor(deps, { ...moved, user: meeting.user || lead.agentEmail, leadId: lead.id, leadName: lead.name })
}

export function wasWritten(deps: Pick<Root, 'setAiToast'>, write: Promise<void>): Promise<boolean> {
  return write.then(
    () => true,
    (error: unknown) => {
      reportFailure(deps, 'Błąd zapisu kalendarza:', error, translate('app.toastDbConnError'))
      return false
    },
  )
}

/** Turns the entry's mark over: pass false to have it done. */
export function handleCompleteGlobalEvent(
  deps: Pick<Root, 'setAiToast'>,
  entryId: string,
  isCompleted: boolean,
): Promise<boolean> {
  return wasWritten(deps, updateDocument(db, calendarEntryPath(entryId), { completed: !isCompleted }))
}

export function reopenMeeting(
  deps: LeadWriter & Pick<Root, 'setAiToast'>,
  leadId: string,
  meetingId: string,
): Promise<boolean> {
  return wasWritten(deps, openMeetingAgain(deps, leadId, meetingId))
}

/** As it was seen: one that somebody has moved meanwhile stays. */
export function deleteCalendarEntry(
  deps: Pick<Root, 'setAiToast'>,
  entryId: string,
  seen?: Partial<Term>,
): Promise<boolean> {
  return wasWritten(deps, removeCalendarEntry(db, entryId, seen))
}

/** Tells whether the plan was stored. */
export async function onCreateSmartPlannerEvents(
  deps: Writer & Pick<Root, 'ownerEmailForNewRecords' | 'getDisplayName'>,
  events: readonly PlannedEvent[],
): Promise<boolean> {
  const owner = deps.ownerEmailForNewRecords('calendar')
  const entries = events.map((event) => ({
    date: event.date,
    time: event.time || defaultStartTime,
    endTime: event.endTime ?? '',
    topic: event.topic || ownTaskTopic,
    notes: event.notes ?? '',
    color: event.color ?? null,
    user: owner,
    reminderMinutes: plannerReminderMinutes,
    reminderMinutes2: 0,
    reminderNote2: '',
    participants: [],
    ...(event.leadIds && { leadIds: event.leadIds }),
  }))
  try {
    await addCalendarEntries(db, deps.user, entries)
  } catch (error) {
    reportFailure(deps, '🔴 Błąd Smart Planera:', error, translate('app.toastDateSaveError'))
    return false
  }
  const message = [translate('app.toastSaved'), othersCalendar(deps, owner)].filter(Boolean).join(' ')
  deps.setAiToast({ type: 'success', message })
  return true
}

/** Tells whether it was stored. Whoever has confirmed it by himself need not be called again. */
export async function onConfirmMeeting(
  deps: Writer & Pick<Root, 'globalEvents'>,
  leadId: string | null | undefined,
  meetingId: string | null | undefined,
  confirmed: boolean,
): Promise<boolean> {
  if (!leadId || !meetingId) return false
  try {
    await setMeetingConfirmed(db, leadId, meetingId, confirmed, deps.user.email)
    if (confirmed) endOwnReminders(deps, leadId)
    const message = confirmed ? translate('secretariat.toastConfirmed') : translate('secretariat.toastUnconfirmed')
    deps.setAiToast({ type: 'success', message })
    return true
  } catch (error) {
    reportFailure(deps, 'Błąd potwierdzania terminu:', error, translate('secretariat.toastConfirmError'))
    return false
  }
}

/** A failure reaches the editor of blocks, which shows it. */
export function onZapiszBlokady({ user }: Pick<Writer, 'user'>, { removed, added }: BlockChange): Promise<void> {
  return runBatch(db, (batch) => {
    if (removed) batch.update(userPath(user.uid), { kalendarzBlokady: arrayRemove(removed) })
    if (added) batch.update(userPath(user.uid), { kalendarzBlokady: arrayUnion(added) })
  })
}

// Carries out the actions of one utterance, one after another, and ends where the result can be seen.
import { newId } from '@/core/database/ids'
import { isNameHeard } from '@/core/leads/leadNames'
import { translate } from '@/core/texts/text'
import { localNoon } from '@/core/time/days'
import { termText } from '@/core/time/formatDates'
import type { VoiceAction } from '@/core/ai/voiceCommands'
import type { Batch, ExecutorDeps, Intent, Outcome } from '../actions/batch'
import { callClient } from '../actions/callClient'
import { cancelMeeting } from '../actions/cancelMeeting'
import { createChecklist } from '../actions/createChecklist'
import { createLead } from '../actions/createLead'
import { createTask } from '../actions/createTask'
import { filterData } from '../actions/filterData'
import { findClient } from '../actions/findClient'
import { followUpLater, withReminderDay } from '../actions/followUpLater'
import { readSchedule } from '../actions/readSchedule'
import { rescheduleEvent } from '../actions/rescheduleEvent'
import { saveNote } from '../actions/saveNote'
import { scheduleEvent, timeIn, withTerm } from '../actions/scheduleEvent'
import { sendSms } from '../actions/sendSms'
import { changeStatus } from '../actions/changeStatus'
import { updateProfile } from '../actions/updateProfile'
import { markHeardClient } from '../actions/ustalKlientaAkcji'
import { leavesOut, titleFor } from '../notes/noteText'
import { dayAsSaid, isOtherHour, isOtherThanTomorrow, isUnsureDay } from '../notes/saidTerm'
import type { VoiceIntent } from '../prompts/voiceCommandPrompt'

/**
 * The satisfies clause makes the compiler refuse a VoiceIntent without a handler, so a new intent
 * has to be entered here. A Map is asked instead of an object because the intent is free text from
 * the model: a word like "constructor" would be found on a plain object, but not here.
 */
const intents = new Map<string | undefined, Intent>(
  Object.entries({
    CALL_CLIENT: callClient,
    CANCEL_MEETING: cancelMeeting,
    CREATE_CHECKLIST: createChecklist,
    CREATE_LEAD: createLead,
    CREATE_TASK: createTask,
    FILTER_DATA: filterData,
    FIND_CLIENT: findClient,
    FOLLOW_UP_LATER: followUpLater,
    READ_SCHEDULE: readSchedule,
    RESCHEDULE_EVENT: rescheduleEvent,
    SAVE_NOTE: saveNote,
    SCHEDULE_EVENT: scheduleEvent,
    SEND_SMS: sendSms,
    UPDATE_LEAD_STATUS: changeStatus,
    UPDATE_PROFILE: updateProfile,
  } satisfies Record<VoiceIntent, Intent>),
)

/** Words that no intent takes up become a note, whatever the model says that it has done. */
function withoutLoss(actions: readonly VoiceAction[]): VoiceAction[] {
  // CALL_CLIENT beside an unknown intent becomes CALL_CLIENT and SAVE_NOTE. If the list already
  // has a SAVE_NOTE, the unknown one is just dropped, as the note is being written anyway.
  const known = actions.filter(({ intent }) => intents.has(intent))
  const isWhole = known.length === actions.length || known.some(({ intent }) => intent === 'SAVE_NOTE')
  return isWhole ? known : [...known, { intent: 'SAVE_NOTE' }]
}

/**
 * Gives the text that events and reminders of this batch already hold, provided that every action
 * is about one client and none is a note. Null means that this does not apply, while an empty
 * string means one client but no event or reminder with text.
 */
function heldOfOneClient(actions: readonly VoiceAction[]): string | null {
  const [first = '', ...others] = actions.map(({ payload }) => payload?.clientName)
  // Each further name is compared with the first one only. A single action has no others to
  // compare and so always passes this half.
  const isOfOne =
    actions.every(({ intent }) => intent !== 'SAVE_NOTE') && others.every((name) => isNameHeard(name, first))
  const onCard = actions.filter(({ intent }) => intent === 'SCHEDULE_EVENT' || intent === 'FOLLOW_UP_LATER')
  return isOfOne ? onCard.map(({ payload }) => `${payload?.title ?? ''} ${payload?.content ?? ''}`).join(' ') : null
}

const datedIntents = ['SCHEDULE_EVENT', 'FOLLOW_UP_LATER', 'CREATE_TASK']

/**
 * A confirmed action counts as settled. It comes back through runConfirmedActions with an empty
 * utterance, so there are no words left to compare its term with, and a second check could change
 * or question what the person has just accepted.
 */
function isDated({ intent = '', __confirmed: isSettled }: VoiceAction): boolean {
  return !isSettled && datedIntents.includes(intent)
}

/** On the day that was said, where the model has named another. */
function withItsTerm(action: VoiceAction, utterance: string, today: string, isOneOfMany: boolean): VoiceAction {
  if (!isDated(action)) return action
  const { date = '', ...rest } = action.payload ?? {}
  const title = titleFor(utterance, rest.title)
  // An event starts with no content, whatever the model gave. It gets some only when the title has
  // left out part of the utterance.
  const told = action.intent === 'SCHEDULE_EVENT' ? '' : titleFor(utterance, rest.content, '')
  // A client's reminder has no title.
  const part = action.intent === 'FOLLOW_UP_LATER' ? told : `${title} ${told}`
  // Checked only when the utterance gave a single action. With several, each one rightly leaves
  // out the words that belong to the others, and every one would end up with the whole utterance
  // as its content.
  const isCut = !isOneOfMany && leavesOut(part, utterance, rest.clientName)
  // The corrected fields must come after the spread, or the model's own title and content would
  // overwrite them.
  const said = { ...rest, title, content: isCut ? utterance : told, date: dayAsSaid(date, utterance) }
  if (action.intent === 'CREATE_TASK') return { ...action, payload: said }
  // The reminder gets its day before withTerm runs, since withTerm works on the payload as it then
  // stands. A task has already left above and gets neither step.
  const planned = action.intent === 'FOLLOW_UP_LATER' ? withReminderDay(said, today) : said
  return { ...action, payload: withTerm(planned, utterance) }
}

/** The words name another day or hour. */
function termQuestion(action: VoiceAction, utterance: string, today: string): Outcome | undefined {
  const { date = '', time = '', title = '' } = action.payload ?? {}
  // An hour is doubted only if the utterance names one. When the person said none, the model's
  // hour raises no question here.
  const hasOtherHour = !!timeIn(utterance) && isOtherHour(time, utterance)
  const hasOtherDay = isUnsureDay(date, utterance) || isOtherThanTomorrow(date, utterance, localNoon(today))
  // Only dated and unconfirmed actions can be asked about. This also keeps a confirmed one from
  // being asked the same question again without end.
  return isDated(action) && (hasOtherDay || hasOtherHour)
    ? { question: translate('quickCapture.confirmDay', { title, date: termText({ date, time }) }) }
    : undefined
}

/** A failed write ends the batch and reaches the caller. What was created until then can still be undone. */
export async function wykonajAkcjeGlosowe(
  deps: ExecutorDeps,
  given: readonly VoiceAction[],
  utterance: string,
  today: string,
): Promise<void> {
  // Comes first because the rest depends on it: the count behind isOneOfMany includes an added
  // note, and each intent that is left has a handler.
  const actions = withoutLoss(given)
  const batch: Batch = {
    ...deps,
    utterance,
    today,
    isOneOfMany: actions.length > 1,
    heldElsewhere: heldOfOneClient(actions),
    leads: [...deps.leads],
    stored: [],
    settledNames: new Map(),
  }
  // Before anything is done: the window stays open with the words, and they are sent again as a whole.
  const settled = actions.map((action) => withItsTerm(action, utterance, today, batch.isOneOfMany))
  // An action that had to wait for a yes carries the id of the run that asked. Taking it over
  // keeps both runs under one command for the undo; only a fresh utterance gets a new id.
  const command = actions.find(({ __command }) => __command)?.__command ?? newId()
  const outcomes: Outcome[] = []
  const waiting: VoiceAction[] = []
  try {
    // One at a time and in the order given, because all handlers share the same batch with its
    // leads, stored records and settled names.
    for (const action of settled) {
      // A copy for the handler to write on. The same copy goes into the waiting action below, so
      // whatever was filled in before the question is still there after the yes.
      const payload = { ...action.payload }
      const aboutTerm = termQuestion(action, utterance, today)
      if (aboutTerm) markHeardClient(batch, payload)
      // A doubtful term keeps the handler from running at all, so nothing is written for that
      // action yet. The lookup cannot miss, as withoutLoss has removed unknown intents.
      const outcome = aboutTerm ?? (await intents.get(action.intent)!(batch, payload, action))
      outcomes.push(outcome)
      const { question: __summary, target: __target } = outcome
      // Only an outcome with a question waits. The others of the same batch are already carried
      // out and are not repeated after the yes.
      if (__summary) waiting.push({ ...action, payload, __summary, __target, __command: command })
    }
  } finally {
    // Runs after a failure too, so that records written before the failing action can be undone.
    // An outcome marked isFinal leads to the offer even with nothing stored.
    const { stored } = batch
    if (stored.length > 0 || outcomes.some(({ isFinal }) => isFinal)) deps.offerUndo({ command, stored })
  }

  const type = outcomes.some(({ isDone }) => isDone) ? 'success' : 'info'
  // An outcome without a line adds nothing, not even a separator, because flatMap flattens the
  // empty array away.
  const message = outcomes.flatMap(({ line }) => line ?? []).join('  •  ')
  if (waiting.length > 0) {
    // With nothing to report, null takes away the toast that is still showing, such as the one
    // about processing.
    deps.setAiToast(message ? { type, message } : null)
    // Returns before the window is closed and before any move to another view, so the question is
    // asked where the words were spoken.
    return deps.setPendingVoiceConfirm({ actions: waiting })
  }
  deps.setAiToast({ type, message: message || translate('quickCapture.toastSuccess') })
  deps.setIsQuickCaptureOpen(false)
  await showResult(deps, outcomes)
}

async function showResult(deps: ExecutorDeps, outcomes: readonly Outcome[]): Promise<void> {
  // The last outcome that has a client decides, and it wins over any view, even if the view came
  // from a later action.
  const leadId = outcomes.findLast((outcome) => outcome.leadId)?.leadId
  if (leadId) return deps.navigateToLead(leadId)

  // Day, view and filters are taken from one and the same outcome, the last that names a view. A
  // day or filter in an outcome without a view is ignored.
  const { view, day, listFilters } = outcomes.findLast((outcome) => outcome.view) ?? {}
  if (day) deps.setCurrentDate(localNoon(day))
  if (view) deps.handleViewChange(view)
  // After the move, which clears the status filter.
  if (listFilters) deps.changeListFilters({ ...listFilters, viewMode: 'all' })
}

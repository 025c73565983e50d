import { dataPath, globalCalendarCollection } from '@/core/paths'
import type { GlobalEvent } from '@/core/records/calendar'
import { officeIdOf } from '@/core/people/roles'
import { translate } from '@/core/text'
import { nowIso } from '@/core/time/today'
import { defaultStartTime } from '@/leads/meetings/calendarEntries'
import { timeOf } from '../answerValues'
import { questionOfClash } from './appointments'
import { addUndoable, type Batch, type Intent } from './batch'

const usualColor = '#f97316'
const variedColors = ['#14b8a6', '#ec4899', '#10b981', '#06b6d4', '#f43f5e']
const varietyStems = /różn|rozn|inn[ey]|ka[żz]d|t[ęe]cz|osobn|kolorow/i

const spokenTimes = [
  /\b(\d{1,2})(?:[:.](\d\d))?\s*(?:rano|matin|morning|am|uhr|час|h\b)/i,
  /(?:o|at|um|à|alle|om)\s+(\d{1,2})(?:[:.](\d\d))?/i,
  /\b(\d{1,2})[:.](\d\d)\b/,
]

export const scheduleEvent: Intent = async (batch, payload, { __confirmed }) => {
  const { user, utterance, today } = batch
  const title = payload.title || utterance
  const term = { date: payload.date || today, time: payload.time || timeIn(utterance) || defaultStartTime }
  const question = !__confirmed && questionOfClash(batch, user.email, term, title)
  if (question) {
    // The utterance is gone when the answer comes.
    Object.assign(payload, { ...term, title })
    return question
  }
  await addUndoable(batch, dataPath(globalCalendarCollection), {
    title,
    notes: title,
    ...term,
    color: nextColor(batch),
    completed: false,
    isGlobalEvent: true,
    user: user.email,
    orgId: officeIdOf(user),
    createdBy: user.email,
    createdAt: nowIso(),
  } satisfies GlobalEvent)
  return { isDone: true, line: `📅 ${translate('quickCapture.toastCalendar')} — ${title}`, view: 'calendar' }
}

/** A number that is no time of day ("do 30 czerwca") is passed over. */
function timeIn(utterance: string): string | undefined {
  return spokenTimes
    .map((pattern) => pattern.exec(utterance))
    .map((found) => (found ? timeOf(`${found[1]}:${found[2] ?? '00'}`) : ''))
    .find(Boolean)
}

function nextColor({ utterance, created }: Batch): string {
  if (!/kolor/i.test(utterance) || !varietyStems.test(utterance)) return usualColor
  const entriesSoFar = created.filter((path) => path.includes(globalCalendarCollection)).length
  return variedColors[entriesSoFar % variedColors.length]
}

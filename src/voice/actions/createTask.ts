import { dataPath, voiceTasksCollection } from '@/core/database/paths'
import { hasPassed } from '@/core/leads/leadMeetings'
import type { VoiceTask } from '@/core/records/calendar'
import { officeIdOf } from '@/core/people/roles'
import { translate } from '@/core/texts/text'
import { nowIso } from '@/core/time/today'
import { titleFor } from '../notes/noteText'
import { addUndoable, type Intent } from './batch'

export const createTask: Intent = async (batch, payload) => {
  const { utterance, isOneOfMany, user } = batch
  const title = titleFor(utterance, payload.title)
  const { date = '', time } = payload
  const isLate = date !== '' && hasPassed({ date, time }, new Date())
  const term = isLate ? {} : { date, time }
  const task: VoiceTask = {
    title,
    content: payload.content || (isOneOfMany || title === utterance ? '' : utterance),
    dueDate: term.date || null,
    dueTime: term.time || null,
    leadId: null,
    assignedTo: user.email,
    orgId: officeIdOf(user),
    status: 'todo',
    source: 'voice',
    createdAt: nowIso(),
  }
  await addUndoable(batch, dataPath(voiceTasksCollection), task, title)
  const line = `📌 ${translate('quickCapture.toastTask')} — "${title}"`
  return { isDone: true, line: isLate ? `${line}. ${translate('quickCapture.taskDayPassed')}` : line, view: 'tasks' }
}

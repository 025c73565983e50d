import { dataPath, voiceTasksCollection } from '@/core/paths'
import type { VoiceTask } from '@/core/records/calendar'
import { officeIdOf } from '@/core/people/roles'
import { translate } from '@/core/text'
import { nowIso } from '@/core/time/today'
import { addUndoable, type Intent } from './batch'

export const createTask: Intent = async (batch, payload) => {
  const title = payload.title || batch.utterance
  await addUndoable(batch, dataPath(voiceTasksCollection), {
    title,
    content: payload.content ?? '',
    dueDate: payload.date || null,
    dueTime: payload.time || null,
    leadId: null,
    assignedTo: batch.user.email,
    orgId: officeIdOf(batch.user),
    status: 'todo',
    source: 'voice',
    createdAt: nowIso(),
  } satisfies VoiceTask)
  return { isDone: true, line: `📌 ${translate('quickCapture.toastTask')} — "${title}"`, view: 'tasks' }
}

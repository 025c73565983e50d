import { dataPath, voiceTasksCollection } from '@/core/paths'
import type { VoiceTask } from '@/core/records/calendar'
import { officeIdOf } from '@/core/people/roles'
import { translate } from '@/core/text'
import { nowIso } from '@/core/time/today'
import type { VoicePayload } from '@/core/ai/voiceCommands'
import { addUndoable, type Batch, type Intent } from './batch'

export const createTask: Intent = async (batch, payload) => {
  const title = payload.title || batch.utterance
  await addTask(batch, { ...payload, title })
  return { isDone: true, line: `📌 ${translate('quickCapture.toastTask')} — "${title}"`, view: 'tasks' }
}

export async function addTask(batch: Batch, task: VoicePayload & { title: string }, leadId?: string): Promise<void> {
  await addUndoable(batch, dataPath(voiceTasksCollection), {
    title: task.title,
    content: task.content ?? '',
    dueDate: task.date || null,
    dueTime: task.time || null,
    leadId: leadId ?? null,
    assignedTo: batch.user.email,
    orgId: officeIdOf(batch.user),
    status: 'todo',
    source: 'voice',
    createdAt: nowIso(),
  } satisfies VoiceTask)
}

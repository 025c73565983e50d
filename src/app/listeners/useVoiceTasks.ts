import type { Stored } from '@/core/database/documents'
import { dataPath, voiceTasksCollection } from '@/core/database/paths'
import type { CalendarItem, VoiceTask } from '@/core/records/calendar'
import { where } from '@/platform/database'
import { useList } from '@/ui/useLive'

/** The person's open tasks that were ordered by voice, in the shape of calendar items. */
export function useVoiceTasks(email: string): CalendarItem[] {
  const { records } = useList<VoiceTask>(dataPath(voiceTasksCollection), [
    where('assignedTo', '==', email),
    where('status', '==', 'todo'),
  ])
  return records.map(asItem)
}

function asItem(task: Stored<VoiceTask>): CalendarItem {
  return {
    id: task.id,
    date: task.dueDate ?? '',
    time: task.dueTime ?? '',
    leadId: task.leadId,
    leadName: task.title,
    notes: task.content,
    user: task.assignedTo,
    isVoiceTask: true,
  }
}

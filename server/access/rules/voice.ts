import { voiceTasksCollection } from '@/core/paths'
import { ownedBy, rulesFor } from '../rulesFor'

export const voiceTasks = rulesFor(`D/${voiceTasksCollection}`, {
  ...ownedBy('assignedTo', 'email'),
  keys: ['assignedTo', 'status', 'dueDate', 'dueTime', 'leadId'],
})

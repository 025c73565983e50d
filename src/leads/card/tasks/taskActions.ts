import type { LeadMeeting } from '@/core/records/lead'
import type { CardProps } from '../cardProps'

/** Each of the three opens a window. */
export function taskActions({ lead, actions }: Pick<CardProps, 'lead' | 'actions'>, task: LeadMeeting) {
  return {
    complete: () => actions.handleResolveOverdue(lead.id, task.id, 'success', task),
    manage: () => actions.openMeetingEdit({ ...task, leadId: lead.id, leadName: lead.name }),
    remove: () => actions.handleResolveOverdue(lead.id, task.id, 'delete', task),
  }
}

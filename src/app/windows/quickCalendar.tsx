import { isLentTo } from '@/core/leads/leadAccess'
import { OknoSzybkiegoKalendarza } from '@/leads/meetings/OknoSzybkiegoKalendarza'
import { calendarOwner, handleQuickCalendarSubmit } from '@/leads/meetings/saveMeeting'
import { handleResolveOverdue } from '@/leads/meetings/saveTaskResult'
import { calendarToName, deleteCalendarEntry, handleCompleteGlobalEvent } from '../handlers/calendarHandlers'
import type { BinderProps, Root } from '../root'
import { useActions } from '../useActions'

/** A general entry ends at once. A lead's meeting asks for its result first. */
async function endItem(root: Root, action: 'success' | 'delete') {
  const { eventId, leadId, meetingId } = root.quickCalendarData
  if (eventId) {
    const ending =
      action === 'success' ? handleCompleteGlobalEvent(root, eventId, false) : deleteCalendarEntry(root, eventId)
    if (!(await ending)) return
  } else {
    void handleResolveOverdue(root, leadId, meetingId, action)
  }
  root.setIsQuickCalendarModalOpen(false)
}

function openLead({ quickCalendarData: { leadId }, setIsQuickCalendarModalOpen, navigateToLead }: Root) {
  setIsQuickCalendarModalOpen(false)
  if (leadId) void navigateToLead(leadId)
}

export default function QuickCalendar({ root }: BinderProps) {
  const { quickCalendarData: item, user, leads, allUsersDisplayList, crmUsers, myAssistants, takenTime } = root
  const { canEditCalendarEntry, setIsQuickCalendarModalOpen } = root
  const owner = item.user || calendarOwner(root, item.leadId)
  // Whoever stands in for a client's adviser also keeps his appointments with him.
  const standsIn = leads.some((lead) => lead.id === item.leadId && isLentTo(lead, user))
  const actions = useActions(root, { handleQuickCalendarSubmit, endItem, openLead })

  return (
    <OknoSzybkiegoKalendarza
      key={item.eventId ?? item.meetingId ?? item.leadId}
      quickCalendarData={item}
      team={{ user, allUsersDisplayList, crmUsers, hasAssistants: myAssistants.length > 0 }}
      owner={owner}
      takenTime={takenTime}
      canEdit={standsIn || canEditCalendarEntry(item.user)}
      calendarName={calendarToName(root, owner)}
      onSave={actions.handleQuickCalendarSubmit}
      onDone={() => actions.endItem('success')}
      onDelete={() => actions.endItem('delete')}
      onOpenLead={actions.openLead}
      onClose={() => setIsQuickCalendarModalOpen(false)}
    />
  )
}

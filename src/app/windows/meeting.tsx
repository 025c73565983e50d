import { checkConflicts } from '@/leads/meetings/calendarConflicts'
import { MeetingModal } from '@/leads/meetings/MeetingModal'
import { handleSaveMeeting } from '@/leads/meetings/saveMeeting'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function Meeting({ root }: BinderProps) {
  const { user, newMeeting, selectedLeadId, currentLeads, getAllMeetings, setIsMeetingModalOpen } = root
  const actions = useActions(root, { handleSaveMeeting })

  return (
    <MeetingModal
      newMeeting={newMeeting}
      leadName={currentLeads.find(({ id }) => id === selectedLeadId)?.name}
      needsConnection={!!selectedLeadId}
      hasConflict={(start) => checkConflicts(getAllMeetings, user.email, start)}
      onSave={actions.handleSaveMeeting}
      onClose={() => setIsMeetingModalOpen(false)}
    />
  )
}

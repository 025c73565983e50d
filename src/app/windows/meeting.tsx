import { checkConflicts } from '@/leads/calendarConflicts'
import { MeetingModal } from '@/leads/MeetingModal'
import { handleSaveMeeting } from '@/leads/saveMeeting'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function Meeting({ root }: BinderProps) {
  const { user, newMeeting, selectedLeadId, currentLeads, getAllMeetings, setIsMeetingModalOpen } = root
  const actions = useActions(root, { handleSaveMeeting })

  return (
    <MeetingModal
      newMeeting={newMeeting}
      leadName={currentLeads.find(({ id }) => id === selectedLeadId)?.name}
      hasConflict={(start) => checkConflicts(getAllMeetings, user.email, start)}
      onSave={actions.handleSaveMeeting}
      onClose={() => setIsMeetingModalOpen(false)}
    />
  )
}

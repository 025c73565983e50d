import { takenBy } from '@/core/time/takenTime'
import { MeetingModal } from '@/leads/meetings/MeetingModal'
import { calendarOwner, handleSaveMeeting, withUsualEnd } from '@/leads/meetings/saveMeeting'
import { calendarToName } from '../handlers/calendarHandlers'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function Meeting({ root }: BinderProps) {
  const { newMeeting, selectedLeadId, currentLeads, takenTime, setIsMeetingModalOpen } = root
  const owner = calendarOwner(root, selectedLeadId)
  const leadName = currentLeads.find(({ id }) => id === selectedLeadId)?.name
  const actions = useActions(root, { handleSaveMeeting })

  return (
    <MeetingModal
      newMeeting={newMeeting}
      subtitle={[leadName, calendarToName(root, owner)].filter(Boolean).join(' · ')}
      needsConnection={!!selectedLeadId}
      clashWith={(form) => (form.time ? takenBy(takenTime, owner, withUsualEnd(form)) : undefined)}
      onSave={actions.handleSaveMeeting}
      onClose={() => setIsMeetingModalOpen(false)}
    />
  )
}

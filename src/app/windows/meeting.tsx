import { takenBy } from '@/core/time/takenTime'
import type { MeetingForm } from '@/leads/emptyForms'
import { MeetingModal } from '@/leads/meetings/MeetingModal'
import { calendarOwner, handleSaveMeeting, withUsualEnd } from '@/leads/meetings/saveMeeting'
import { calendarToName } from '../handlers/calendarHandlers'
import { nameOfClient } from '../handlers/nameOfClient'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function Meeting({ root }: BinderProps) {
  const { newMeeting, selectedLeadId, takenTime } = root
  const owner = calendarOwner(root, selectedLeadId)
  const leadName = selectedLeadId && nameOfClient(root, selectedLeadId)
  const actions = useActions(root, { handleSaveMeeting })

  return (
    <MeetingModal
      newMeeting={newMeeting}
      leadId={selectedLeadId ?? ''}
      subtitle={[leadName, calendarToName(root, owner)].filter(Boolean).join(' · ')}
      needsConnection={!!selectedLeadId}
      clashWith={(form: MeetingForm) => (form.time ? takenBy(takenTime, owner, withUsualEnd(form)) : undefined)}
      onSave={actions.handleSaveMeeting}
      onClose={() => root.setIsMeetingModalOpen(false)}
    />
  )
}

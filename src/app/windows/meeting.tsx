import { takenBy } from '@/core/time/takenTime'
import type { MeetingForm } from '@/leads/emptyForms'
import { keepForm, keptForm } from '@/platform/keptForms'
import { MeetingModal } from '@/leads/meetings/MeetingModal'
import { calendarOwner, handleSaveMeeting, withUsualEnd } from '@/leads/meetings/saveMeeting'
import { calendarToName } from '../handlers/calendarHandlers'
import { nameOfClient } from '../handlers/nameOfClient'
import type { KeptMeeting } from '../state/keptWindows'
import type { BinderProps, Root } from '../root'
import { useActions } from '../useActions'

const nameOf = ({ selectedLeadId }: Root) => `meeting:${selectedLeadId}` as const

function keepMeeting(root: Root, form: MeetingForm | null) {
  keepForm(root.user.uid, nameOf(root), form && ({ form } satisfies KeptMeeting))
}

function closeMeeting(root: Root) {
  keepMeeting(root, null)
  root.setIsMeetingModalOpen(false)
}

function saveMeeting(root: Root, form: MeetingForm) {
  return handleSaveMeeting({ ...root, setIsMeetingModalOpen: () => closeMeeting(root) }, form)
}

export default function Meeting({ root }: BinderProps) {
  const { user, newMeeting, selectedLeadId, takenTime } = root
  const owner = calendarOwner(root, selectedLeadId)
  const leadName = selectedLeadId && nameOfClient(root, selectedLeadId)
  const actions = useActions(root, { keepMeeting, saveMeeting, closeMeeting })

  return (
    <MeetingModal
      newMeeting={newMeeting}
      kept={keptForm<KeptMeeting>(user.uid, nameOf(root)).form}
      onKeep={actions.keepMeeting}
      subtitle={[leadName, calendarToName(root, owner)].filter(Boolean).join(' · ')}
      needsConnection={!!selectedLeadId}
      clashWith={(form) => (form.time ? takenBy(takenTime, owner, withUsualEnd(form)) : undefined)}
      onSave={actions.saveMeeting}
      onClose={actions.closeMeeting}
    />
  )
}

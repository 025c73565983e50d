import { EditEntryDialog } from '@/leads/card/history/EditEntryDialog'
import { saveEditedHistoryNote } from '../handlers/editHistory'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function EditNote({ root }: BinderProps) {
  const { noteToEdit, setIsEditNoteModalOpen } = root
  const { leadId, noteId, content } = noteToEdit
  const actions = useActions(root, { saveEditedHistoryNote })

  return (
    <EditEntryDialog
      entryName={`${leadId} ${noteId}`}
      content={content}
      onSave={actions.saveEditedHistoryNote}
      onClose={() => setIsEditNoteModalOpen(false)}
    />
  )
}

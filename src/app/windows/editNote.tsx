import { EditEntryDialog } from '@/leads/card/history/EditEntryDialog'
import { saveEditedHistoryNote } from '../handlers/editHistory'
import type { BinderProps } from '../root'
import { useActions } from '../useActions'

export default function EditNote({ root }: BinderProps) {
  const { noteToEdit, setIsEditNoteModalOpen } = root
  const actions = useActions(root, { saveEditedHistoryNote })

  return (
    <EditEntryDialog
      content={noteToEdit.content}
      onSave={actions.saveEditedHistoryNote}
      onClose={() => setIsEditNoteModalOpen(false)}
    />
  )
}

import { isFilledIn } from '@/leads/emptyForms'
import { handleAddLead } from '@/leads/forms/addLead'
import { OknoNiezapisanychZmian } from '../dialogs/OknoNiezapisanychZmian'
import { changedStickyNote, handleAddNote } from '../handlers/captureHandlers'
import { dropPendingMove, hasUnsavedTexts } from '../navigation/unsavedTexts'
import type { BinderProps, Root } from '../root'
import { useActions } from '../useActions'

/** The window goes first, because saving may ask questions of its own. A failed save leaves the person on the card. */
async function saveNoteAndLeave(root: Root) {
  root.setIsUnsavedChangesModalOpen(false)
  if (root.expandedLead && (await handleAddNote(root, root.expandedLead))) root.leaveStored(root.trail.at(-1)!)
}

function addLeadAndLeave(root: Root) {
  dropPendingMove(root)
  return handleAddLead({ ...root, actingAs: root.newLeadAdviser })
}

function placeOf(root: Root) {
  if (changedStickyNote(root) !== undefined) return 'card'
  if (root.view === 'add_lead' && isFilledIn(root.newLead)) return 'newLead'
  return hasUnsavedTexts(root) ? 'card' : 'screen'
}

export default function UnsavedChanges({ root }: BinderProps) {
  const actions = useActions(root, { dropPendingMove, saveNoteAndLeave, addLeadAndLeave })
  const saves = { newLead: actions.addLeadAndLeave, card: actions.saveNoteAndLeave, screen: undefined }
  const place = placeOf(root)

  return (
    <OknoNiezapisanychZmian
      place={place}
      onSave={saves[place]}
      onLeave={root.confirmUnsavedAction}
      onKeepEditing={actions.dropPendingMove}
    />
  )
}

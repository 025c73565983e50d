import { minutaMs } from '@/core/time/days'
import { translate } from '@/core/text'
import { undoBulkDelete } from '@/leads/list/archiveLeads'
import { bulkOutcome, writeEach } from '@/leads/writeEach'
import type { Root } from '../root'
import type { UndoableAction } from '../state/useWindowState'

const undoOfferMs = 5 * minutaMs

/** One offer at a time: a newer action takes the place of the older one. */
export function registerUndoableAction({ setPendingUndo }: Pick<Root, 'setPendingUndo'>, action: UndoableAction): void {
  setPendingUndo(action)
  setTimeout(() => setPendingUndo((offered) => (offered === action ? null : offered)), undoOfferMs)
}

export async function undoLastAction(root: Root): Promise<void> {
  const { pendingUndo: action, setPendingUndo, setAiToast } = root
  if (!action) return
  setPendingUndo(null)

  if (action.type === 'voice_batch') {
    const { length: count } = await writeEach(action.refs, (batch, path) => batch.delete(path))
    setAiToast(bulkOutcome(count, action.refs.length, translate('quickCapture.undoBatchDone', { count })))
  } else {
    const { length: count } = await undoBulkDelete(root, action.ids)
    setAiToast(bulkOutcome(count, action.ids.length, translate('quickCapture.undoDeleteDone', { count })))
  }
}

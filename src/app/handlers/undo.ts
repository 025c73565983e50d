import type { StoredByVoice, VoiceUndo } from '@/core/ai/voiceCommands'
import { leadPath } from '@/core/database/paths'
import type { LoadedLead } from '@/core/records/lead'
import { minutaMs } from '@/core/time/days'
import { translate } from '@/core/texts/text'
import { takeBackPlanned } from '@/leads/meetings/saveMeeting'
import { undoBulkDelete } from '@/leads/list/archiveLeads'
import { bulkOutcome, writeEach } from '@/leads/writeEach'
import type { Root } from '../root'
import type { UndoableAction } from '../state/useWindowState'
import { handleDeleteHistoryItem, restoreHistoryItem } from './editHistory'

const undoOfferMs = 5 * minutaMs

/** One offer at a time: a newer action takes the place of the older one. */
export function registerUndoableAction({ setPendingUndo }: Pick<Root, 'setPendingUndo'>, action: UndoableAction): void {
  setPendingUndo(action)
  setTimeout(() => setPendingUndo((offered) => (offered === action ? null : offered)), undoOfferMs)
}

/** What was deleted at once can be taken back, unless deleted clients can still be brought back. */
function offerUndo(root: Pick<Root, 'setPendingUndo' | 'pendingUndo'>, action: UndoableAction): void {
  if (root.pendingUndo?.type !== 'bulk_delete') registerUndoableAction(root, action)
}

/** All clients lose it, and whoever meant only one of them learns of it here. */
export async function deleteLabel(
  root: Pick<Root, 'userLabels' | 'handleDeleteLabel' | 'setPendingUndo' | 'pendingUndo'>,
  labelId: string,
): Promise<void> {
  const label = root.userLabels.find(({ id }) => id === labelId)
  if (label && (await root.handleDeleteLabel(labelId))) offerUndo(root, { type: 'label_delete', label })
}

export async function deleteHistoryItem(
  root: Parameters<typeof handleDeleteHistoryItem>[0] & Pick<Root, 'setPendingUndo' | 'pendingUndo'>,
  leadId: string,
  entryId: string,
): Promise<void> {
  if (await handleDeleteHistoryItem(root, leadId, entryId)) offerUndo(root, { type: 'history_delete', leadId, entryId })
}

/**
 * What a command has stored ends the offer of the command before it. A yes to its own question belongs to it, and
 * what was deleted can be brought back until there is something newer to take back.
 */
export function offerVoiceUndo({ setPendingUndo }: Pick<Root, 'setPendingUndo'>, undo: VoiceUndo): void {
  const isOwn = (offered: UndoableAction | null) =>
    offered?.type === 'voice_batch' && offered.command === undo.command && offered
  setPendingUndo((offered) => {
    const stored = [...(isOwn(offered) || { stored: [] }).stored, ...undo.stored]
    if (stored.length > 0) return { type: 'voice_batch', command: undo.command, stored }
    return offered?.type === 'voice_batch' ? null : offered
  })
  setTimeout(() => setPendingUndo((offered) => (isOwn(offered) ? null : offered)), undoOfferMs)
}

/** Gives how much was taken back. */
async function takeBack(root: Root, stored: readonly StoredByVoice[]): Promise<number> {
  const paths = stored.flatMap((one) => ('path' in one ? [one.path] : []))
  const planned = stored.flatMap((one) => ('planned' in one ? [one.planned] : []))
  const { length: deleted } = await writeEach(paths, (batch, path) => batch.delete(path))
  let count = deleted
  for (const one of planned) {
    // An appointment with a client whom the same command has entered goes with him.
    const isGone = paths.some((path) => path.join() === leadPath(one.leadId).join())
    if (isGone || (await takeBackPlanned(one).catch(withoutIt))) count++
  }
  // His own words, also on the card of a client who is hidden from him.
  const editor = { ...root, maskLead: (lead: LoadedLead) => lead }
  for (const one of stored)
    if ('entry' in one && (await handleDeleteHistoryItem(editor, one.entry.leadId, one.entry.entryId))) count++
  return count
}

function withoutIt(error: unknown): boolean {
  console.warn('Cofanie terminu:', error)
  return false
}

export async function undoLastAction(root: Root): Promise<void> {
  const { pendingUndo: action, setPendingUndo, setAiToast } = root
  if (!action) return
  setPendingUndo(null)

  if (action.type === 'voice_batch') {
    const count = await takeBack(root, action.stored)
    setAiToast(bulkOutcome(count, action.stored.length, translate('quickCapture.undoBatchDone', { count })))
  } else if (action.type === 'history_delete') {
    if (await restoreHistoryItem(root, action.leadId, action.entryId))
      setAiToast({ type: 'success', message: translate('quickCapture.undoEntryDone') })
  } else if (action.type === 'label_delete') {
    await root.handleSaveLabel(action.label)
  } else {
    const { length: count } = await undoBulkDelete(root, action.ids)
    setAiToast(bulkOutcome(count, action.ids.length, translate('quickCapture.undoDeleteDone', { count })))
  }
}

// Changes to one entry of a lead's history. They work on the stored list, so what others add meanwhile stays.
import { toHistoryArray } from '@/core/leads/leadHistory'
import { hasNextStep, openMeetings } from '@/core/leads/leadMeetings'
import { leadPath } from '@/core/database/paths'
import { type HistoryEntry, type LeadFields, withLeadDefaults } from '@/core/records/lead'
import { translate } from '@/core/texts/text'
import { termText } from '@/core/time/formatDates'
import { nowIso } from '@/core/time/today'
import { failureText, UserError } from '@/core/texts/userError'
import { db, runTransaction } from '@/platform/database'
import type { Root } from '../root'
import { deleteCalendarEntry } from './calendarHandlers'

type Editor = Pick<Root, 'maskLead' | 'setAiToast'>
type EditWindow = Pick<Root, 'setNoteToEdit' | 'setIsEditNoteModalOpen'>

const editedPrefix = 'Notatka: '

export function openHistoryEdit(deps: EditWindow, leadId: string, noteId: string, content: string): void {
  deps.setNoteToEdit({ leadId, noteId, content })
  deps.setIsEditNoteModalOpen(true)
}

export async function saveEditedHistoryNote(
  deps: Editor & EditWindow & Pick<Root, 'noteToEdit'>,
  text: string,
): Promise<void> {
  const { leadId, noteId } = deps.noteToEdit
  const content = text.startsWith(editedPrefix.trimEnd()) ? text : editedPrefix + text
  const lead = await changeEntry(deps, leadId, noteId, { content, dateEdited: nowIso() })
  if (!lead) return
  const planned = openMeetings(lead).filter(
    (meeting) => meeting.noteId === noteId && hasNextStep({ meetings: [meeting] }),
  )
  if (planned.length > 0) {
    const terminy = planned.map(termText).join(', ')
    deps.setAiToast({ type: 'info', message: translate('leadCard.appointmentStays', { terminy }) })
  }
  deps.setIsEditNoteModalOpen(false)
  deps.setNoteToEdit({ leadId: '', noteId: '', content: '' })
}

/** The entry stays in the list, marked. Without a lead the id is that of a general calendar entry. */
export async function handleDeleteHistoryItem(
  deps: Editor & { user: { email: string } },
  leadId: string | null,
  itemId: string,
): Promise<boolean> {
  if (!leadId) return deleteCalendarEntry(deps, itemId)
  const mark = { deleted: true, deletedBy: deps.user.email, dateDeleted: nowIso() }
  return (await changeEntry(deps, leadId, itemId, mark)) !== null
}

export async function restoreHistoryItem(deps: Editor, leadId: string, itemId: string): Promise<boolean> {
  const mark = { deleted: false, deletedBy: undefined, dateDeleted: undefined }
  return (await changeEntry(deps, leadId, itemId, mark)) !== null
}

/** Gives the lead, or null when it was not stored; the person has then been told why. */
async function changeEntry(
  deps: Editor,
  leadId: string,
  entryId: string,
  changes: Partial<HistoryEntry>,
): Promise<LeadFields | null> {
  try {
    return await runTransaction(db, async (tx) => {
      const lead = await tx.read<LeadFields>(leadPath(leadId))
      if (deps.maskLead(withLeadDefaults(lead)).isMaskedByRodo) throw new UserError(translate('leadCard.historyMasked'))
      const history = toHistoryArray(lead.history)
      const isRestored = changes.deleted === false
      const place = history.findIndex(({ id, deleted }) => id === entryId && Boolean(deleted) === isRestored)
      if (place >= 0) tx.update(leadPath(leadId), { history: history.with(place, { ...history[place], ...changes }) })
      else if (!changes.deleted) throw new UserError(translate('leadCard.entryGone'))
      return lead
    })
  } catch (error) {
    deps.setAiToast({ type: 'error', message: failureText(error, translate('leadCard.entryNotSaved')) })
    return null
  }
}

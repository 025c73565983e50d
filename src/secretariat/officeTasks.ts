import type { Stored } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { newOfficeTask, officeTaskCancelReasons, type TaskOrder } from '@/core/secretariat/newOfficeTask'
import { officeTasksCollection } from '@/core/database/paths'
import type { OfficeTask } from '@/core/records/secretariat'
import { translate } from '@/core/texts/text'
import { nowIso } from '@/core/time/today'
import { UserError } from '@/core/texts/userError'
import { noteWhereOpen } from '@/leads/leadData'
import { addDocument, type Database, runTransaction, updateDocument } from '@/platform/database'
import { type ThreadAuthor, threadRead, type ThreadSide } from './requests'

export const officeTaskPath = (id: string) => [officeTasksCollection, id]

type TaskWithId = Pick<Stored<OfficeTask>, 'id'>

/** Gives the task's id. */
export function createOfficeTask(db: Database, order: TaskOrder, id?: string): Promise<string> {
  return addDocument(db, [officeTasksCollection], newOfficeTask(order), id)
}

export function markOfficeTaskSeen(db: Database, taskId: string): Promise<void> {
  return updateDocument(db, officeTaskPath(taskId), { seenAt: nowIso() })
}

/**
 * Takes a task that the whole secretariat may do, or that of somebody who is away; `absent` is whoever had taken it
 * before. Whoever comes second is told so.
 */
export async function claimOfficeTask(
  db: Database,
  taskId: string,
  person: ThreadAuthor,
  absent: string | null = null,
): Promise<void> {
  const email = toLowerTrimmed(person.email)
  await runTransaction(db, async (tx) => {
    const task = await tx.read<OfficeTask>(officeTaskPath(taskId))
    if (task.status !== 'open' || (task.claimedBy && ![email, absent].includes(task.claimedBy))) {
      throw new UserError(translate('sek.secretariatService.zlecenieKtosJuzWzial'))
    }
    tx.update(officeTaskPath(taskId), {
      claimedBy: email,
      claimedByName: person.name || email,
      claimedAt: nowIso(),
      ...(task.assistantUid && { assistantUid: null, assistantEmail: null, assistantName: '' }),
    })
  })
}

export function unclaimOfficeTask(db: Database, taskId: string): Promise<void> {
  return updateDocument(db, officeTaskPath(taskId), { claimedBy: null, claimedByName: '', claimedAt: null })
}

export function markOfficeTaskReadByBoss(db: Database, taskId: string): Promise<void> {
  return updateDocument(db, officeTaskPath(taskId), { readByBoss: true })
}

export function markOfficeTaskThreadRead(db: Database, taskId: string, side: ThreadSide): Promise<void> {
  return updateDocument(db, officeTaskPath(taskId), threadRead(side))
}

/** What an assistant may be at work on is only cancelled. */
export async function deleteOfficeTask(db: Database, { id }: TaskWithId): Promise<void> {
  await runTransaction(db, async (tx) => {
    const task = await tx.find<OfficeTask>(officeTaskPath(id))
    if (task?.seenAt) throw new UserError(translate('sek.secretariatService.zlecenieZostaloJuzOtwarteNieMozna'))
    if (task) tx.delete(officeTaskPath(id))
  })
}

const closingLabels = { done: '✅ ZLECENIE WYKONANE', rejected: '⛔ ZLECENIE ODRZUCONE' }

export async function closeOfficeTask(
  db: Database,
  { id }: TaskWithId,
  outcome: 'done' | 'rejected',
  actorEmail: string,
  note = '',
): Promise<void> {
  const doneNote = note.trim()
  if (outcome === 'rejected' && !doneNote) {
    throw new UserError(translate('sek.secretariatService.napiszDlaczegoNieMozeszTegoZrobic'))
  }
  await runTransaction(db, async (tx) => {
    const task = await tx.read<OfficeTask>(officeTaskPath(id))
    if (task.status !== 'open') throw new UserError(translate('sek.secretariatService.zlecenieJuzZamkniete'))
    tx.update(officeTaskPath(id), {
      status: outcome,
      doneAt: nowIso(),
      doneBy: actorEmail,
      doneNote,
      readByBoss: false,
      ...(!task.seenAt && { seenAt: nowIso() }),
    })
    const text = `${closingLabels[outcome]} (${actorEmail}) — od ${task.bossName || task.bossEmail}: „${task.title}"`
    const entry = makeHistoryEntry('system', doneNote ? `${text}\nKomentarz: ${doneNote}` : text, actorEmail)
    await noteWhereOpen(tx, task.leadId, entry)
  })
}

export async function cancelOfficeTask(
  db: Database,
  taskId: string,
  reason: string = officeTaskCancelReasons[0],
  actorEmail = '',
): Promise<void> {
  await runTransaction(db, async (tx) => {
    const { status } = await tx.read<OfficeTask>(officeTaskPath(taskId))
    if (status !== 'open') throw new UserError(translate('sek.secretariatService.zlecenieJuzZamkniete'))
    tx.update(officeTaskPath(taskId), {
      status: 'cancelled',
      doneAt: nowIso(),
      doneBy: actorEmail,
      doneNote: reason.trim() || officeTaskCancelReasons[0],
      readByBoss: true,
      unreadForAssistant: true,
    })
  })
}

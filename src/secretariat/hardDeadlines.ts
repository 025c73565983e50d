import type { Stored } from '@/core/database/documents'
import { newHardDeadline, type NewHardDeadline } from '@/core/secretariat/hardDeadlines'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { hardDeadlinesCollection } from '@/core/database/paths'
import type { HardDeadline, HardDeadlineKind } from '@/core/records/hardDeadline'
import { translate } from '@/core/texts/text'
import { daysBetweenIso } from '@/core/time/days'
import type { Moment } from '@/core/time/readTimes'
import { nowIso, warsawToday } from '@/core/time/today'
import { UserError } from '@/core/texts/userError'
import { noteWhereOpen } from '@/leads/leadData'
import { addDocument, type Database, deleteDocument, runTransaction } from '@/platform/database'
import type { Tone } from '@/ui/tones'

const deadlinePath = (id: string) => [hardDeadlinesCollection, id]

export const deadlineKinds: readonly { id: HardDeadlineKind; label: () => string }[] = [
  { id: 'polisa', label: () => translate('sek.secretariatService.koniecOchronyPolisy') },
  { id: 'skladka', label: () => translate('sek.secretariatService.platnoscSkladki') },
  { id: 'szkoda', label: () => translate('sek.secretariatService.szkodaDokumentyDoTu') },
  { id: 'oferta', label: () => translate('sek.secretariatService.waznoscOferty') },
  { id: 'umowa', label: () => translate('sek.secretariatService.umowaWypowiedzenie') },
  { id: 'platnosc', label: () => translate('sek.secretariatService.platnoscFaktura') },
  { id: 'urzad', label: () => translate('sek.secretariatService.urzadZgloszenie') },
  { id: 'prawny', label: () => translate('sek.secretariatService.terminPrawny') },
  { id: 'inny', label: () => translate('sek.secretariatService.inny') },
]

/** Gives the new deadline's id. */
export async function createHardDeadline(db: Database, said: NewHardDeadline): Promise<string> {
  return addDocument(db, [hardDeadlinesCollection], newHardDeadline(said))
}

/** The old date stays in the notes, and the reminders begin anew. */
export async function moveHardDeadline(
  db: Database,
  { id }: Pick<Stored<HardDeadline>, 'id'>,
  newDate: string,
  actorEmail: string,
  note = '',
): Promise<void> {
  if (!newDate) throw new UserError(translate('sek.secretariatService.podajNowaDate'))
  await runTransaction(db, async (tx) => {
    const { date, notes } = await tx.read<HardDeadline>(deadlinePath(id))
    const line = `[${warsawToday()}] przesunięty z ${date} przez ${actorEmail}${note && `: ${note}`}`
    tx.update(deadlinePath(id), { date: newDate, remindersSent: [], notes: `${notes ?? ''}\n${line}`.trim() })
  })
}

/** Two may close it at the same moment: what either has written stays. */
function closingNote({ status, closeNote, closedBy }: HardDeadline, note: string): string {
  return status === 'active' || !closeNote ? note : `${closeNote} (${closedBy})\n${note}`
}

const closingLabels = { done: '🛡 TERMIN DOPILNOWANY', missed: '🚨 TERMIN PRZEGAPIONY' }

export async function closeHardDeadline(
  db: Database,
  { id }: Pick<Stored<HardDeadline>, 'id'>,
  outcome: 'done' | 'missed',
  actorEmail: string,
  note = '',
): Promise<void> {
  const said = note.trim()
  if (!said) throw new UserError(translate('sek.secretariatService.napiszJakTaSprawaSieSkonczyla'))
  await runTransaction(db, async (tx) => {
    const deadline = await tx.read<HardDeadline>(deadlinePath(id))
    const { leadId, title, date } = deadline
    const closeNote = closingNote(deadline, said)
    tx.update(deadlinePath(id), { status: outcome, closedAt: nowIso(), closedBy: actorEmail, closeNote })
    const text = `${closingLabels[outcome]} (${actorEmail}): „${title}" — ${date}\n${said}`
    await noteWhereOpen(tx, leadId, makeHistoryEntry('system', text, actorEmail))
  })
}

export function deleteHardDeadline(db: Database, deadlineId: string): Promise<void> {
  return deleteDocument(db, deadlinePath(deadlineId))
}

/** Negative for a past date, null for a text that is no day. */
export function daysUntilDate(date: string | null | undefined, now: Moment = Date.now()): number | null {
  return daysBetweenIso(date, warsawToday(now))
}

export interface DeadlineSeverity {
  level: 'overdue' | 'today' | 'critical' | 'near' | 'calm' | 'none'
  label: string
  tone: Tone
  days: number | null
}

export function deadlineSeverity(date: string | null | undefined, now: Moment = Date.now()): DeadlineSeverity {
  const days = daysUntilDate(date, now)
  if (days === null) return { level: 'none', label: '', tone: 'neutral', days }
  if (days === -1)
    return { level: 'overdue', label: translate('sek.secretariatService.przekroczonyWczoraj'), tone: 'danger', days }
  if (days < 0) {
    const label = translate('sek.secretariatService.przekroczonyDniTemu', { p0: -days })
    return { level: 'overdue', label, tone: 'danger', days }
  }
  if (days === 0) return { level: 'today', label: translate('sek.secretariatService.dzis'), tone: 'danger', days }
  if (days === 1)
    return { level: 'critical', label: translate('sek.secretariatService.zostaje1Dzien'), tone: 'danger', days }
  if (days <= 3) {
    return {
      level: 'critical',
      label: translate('sek.secretariatService.zostajaDni', { d: days }),
      tone: 'danger',
      days,
    }
  }
  const label = translate('sek.secretariatService.zaDni', { d: days })
  return days <= 14 ? { level: 'near', label, tone: 'warning', days } : { level: 'calm', label, tone: 'neutral', days }
}

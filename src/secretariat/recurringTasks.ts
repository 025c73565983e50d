import { toLowerTrimmed } from '@/core/contact/emails'
import { taskFromTemplate } from '@/core/secretariat/newOfficeTask'
import { officeRecurringCollection, officeTasksCollection } from '@/core/database/paths'
import type { RecurringTaskTemplate } from '@/core/records/office'
import { translate } from '@/core/texts/text'
import { weekdayWithin } from '@/core/time/formatDates'
import { nowIso } from '@/core/time/today'
import { addDocument, type Database, deleteDocument, updateDocument } from '@/platform/database'

export const recurrencePatterns: readonly { id: RecurringTaskTemplate['pattern']; label: () => string }[] = [
  { id: 'daily', label: () => translate('sek.secretariatService.codziennieDniRobocze') },
  { id: 'weekly', label: () => translate('sek.secretariatService.coTydzien') },
  { id: 'monthly', label: () => translate('sek.secretariatService.coMiesiac') },
]

type Said = Pick<RecurringTaskTemplate, 'orgId' | 'bossUid' | 'bossEmail' | 'title'>
type MayBeSaid = Omit<RecurringTaskTemplate, keyof Said | 'lastRunDate' | 'createdAt' | 'createdBy'>
export type NewRecurringTemplate = Said & Partial<MayBeSaid>

const templatePath = (id: string) => [officeRecurringCollection, id]

/** Gives the template's id. */
export function createRecurringTemplate(db: Database, said: NewRecurringTemplate): Promise<string> {
  const bossEmail = toLowerTrimmed(said.bossEmail)
  const template: RecurringTaskTemplate = {
    orgId: said.orgId,
    bossUid: said.bossUid,
    bossEmail,
    bossName: said.bossName ?? '',
    assistantUid: said.assistantUid || null,
    assistantEmail: toLowerTrimmed(said.assistantEmail) || null,
    assistantName: said.assistantName ?? '',
    title: said.title.trim(),
    details: (said.details ?? '').trim(),
    priority: said.priority ?? 'normal',
    active: said.active ?? true,
    pattern: said.pattern ?? 'weekly',
    weekday: said.weekday ?? 1,
    dayOfMonth: said.dayOfMonth ?? 1,
    leadDays: said.leadDays ?? 0,
    lastRunDate: null,
    createdAt: nowIso(),
    createdBy: bossEmail,
  }
  return addDocument(db, [officeRecurringCollection], template)
}

export function updateRecurringTemplate(
  db: Database,
  id: string,
  changes: Partial<RecurringTaskTemplate>,
): Promise<void> {
  return updateDocument(db, templatePath(id), changes)
}

export function deleteRecurringTemplate(db: Database, id: string): Promise<void> {
  return deleteDocument(db, templatePath(id))
}

/** Beside the schedule, which goes on as it was. Gives the task's id. */
export function issueRecurringTaskNow(db: Database, template: RecurringTaskTemplate): Promise<string> {
  return addDocument(db, [officeTasksCollection], taskFromTemplate(template))
}

export function describeRecurrence(
  template: Pick<RecurringTaskTemplate, 'active' | 'pattern' | 'weekday' | 'dayOfMonth'> | null | undefined,
): string {
  if (!template?.active) return translate('sek.rytm.szablon')
  if (template.pattern === 'daily') return translate('sek.rytm.codziennie')
  return template.pattern === 'weekly'
    ? translate('sek.rytm.coTydzien', { dzien: weekdayWithin(template.weekday ?? 1) })
    : translate('sek.rytm.coMiesiac', { dzien: template.dayOfMonth })
}

import { toLowerTrimmed } from '@/core/contact/emails'
import type { FormDraft } from '@/core/merging/mergeForm'
import { officeKnowledgeCollection } from '@/core/database/paths'
import type { KnowledgeEntry } from '@/core/records/office'
import { nowIso } from '@/core/time/today'
import { addDocument, type Database, deleteDocument, increment, updateDocument } from '@/platform/database'
import { saveForm } from '@/ui/saveForm'

export const knowledgeCategories = ['Ceny i warunki', 'Częste pytania', 'Procedury', 'Kontakty', 'Inne'] as const

const entryPath = (id: string) => [officeKnowledgeCollection, id]

export interface TypedKnowledge extends Pick<KnowledgeEntry, 'question' | 'answer' | 'context' | 'category'> {
  /** Words between commas. */
  tags: string
}

/** What a form holds, as it is stored. */
function typedKnowledge(typed: TypedKnowledge) {
  return {
    question: typed.question.trim(),
    answer: typed.answer.trim(),
    context: typed.context.trim(),
    category: knowledgeCategories.find((category) => category === typed.category) ?? 'Inne',
    tags: typed.tags.split(',').map(toLowerTrimmed).filter(Boolean),
  }
}

export function knowledgeToEdit(entry: KnowledgeEntry | null | undefined): TypedKnowledge {
  return {
    question: entry?.question ?? '',
    answer: entry?.answer ?? '',
    context: entry?.context ?? '',
    category: entry?.category ?? 'Częste pytania',
    tags: entry?.tags.join(', ') ?? '',
  }
}

/** Gives the entry's id. */
export function createKnowledgeEntry(
  db: Database,
  {
    orgId,
    actorEmail,
    actorName,
    ...typed
  }: TypedKnowledge & { orgId: string; actorEmail: string; actorName?: string | null },
): Promise<string> {
  const entry: KnowledgeEntry = {
    orgId,
    ...typedKnowledge(typed),
    uses: 0,
    createdAt: nowIso(),
    updatedAt: nowIso(),
    createdBy: toLowerTrimmed(actorEmail),
    createdByName: actorName ?? '',
  }
  return addDocument(db, [officeKnowledgeCollection], entry)
}

/** False when the person goes back to the form. */
export function updateKnowledgeEntry(db: Database, id: string, draft: FormDraft<TypedKnowledge>): Promise<boolean> {
  const typed = { opened: typedKnowledge(draft.opened), edited: typedKnowledge(draft.edited) }
  return saveForm<ReturnType<typeof typedKnowledge>, KnowledgeEntry>(db, entryPath(id), typed, {
    read: (entry) => typedKnowledge(knowledgeToEdit(entry)),
    write: (changes) => ({ ...changes, updatedAt: nowIso() }),
  })
}

export function deleteKnowledgeEntry(db: Database, id: string): Promise<void> {
  return deleteDocument(db, entryPath(id))
}

/** Somebody has copied the answer. */
export function countKnowledgeUse(db: Database, id: string): Promise<void> {
  return updateDocument(db, entryPath(id), { uses: increment(1) })
}

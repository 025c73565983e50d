// The parts of the owner's backup: each collection whose `lifecycle` wants it there. A record in a collection like
// `szkody/*/zdarzenia` is found by the ids in its path, joined by a slash.
import { type Data, documentId, limitTo, orderBy, type Path, type Stored, where } from '@/core/database/documents'
import {
  auditLogsCollection,
  globalCalendarCollection,
  leadsCollection,
  messagesCollection,
  organizationsCollection,
  personalNotesCollection,
  usersCollection,
} from '@/core/database/paths'
import { allRules } from '../../../access/allRules'
import type { CollectionRules } from '../../../access/rulesFor'
import type { Documents, DocumentStore } from '../../../database/contract'
import { anyId, patternSegments } from '../../../database/matchesPattern'

/** As backups have always named them, and first: the others build on them. */
const oldNames: Record<string, string> = {
  organizations: organizationsCollection,
  users: `D/${usersCollection}`,
  leads: leadsCollection,
  messages: `D/${messagesCollection}`,
  globalEvents: `D/${globalCalendarCollection}`,
  personalNotes: `D/${personalNotesCollection}`,
  auditLogs: auditLogsCollection,
}

const kept = new Map(allRules.filter(({ lifecycle }) => lifecycle.inBackup).map((rules) => [rules.collection, rules]))
/**
 * Collections without an old name go under their own pattern, behind the old ones.
 */
const names = [...Object.keys(oldNames), ...[...kept.keys()].filter((name) => !Object.values(oldNames).includes(name))]

/**
 * An old name leads to its pattern first, any other name is the pattern. The `!` needs each
 * collection in `oldNames` to keep its `inBackup`, as nothing checks that here.
 */
export const backupSections = new Map(names.map((name) => [name, kept.get(oldNames[name] ?? name)!]))

export function pathIn({ collection }: CollectionRules, id: string): Path {
  const ids = id.split('/')
  const above = patternSegments(collection).map((segment) => (segment === anyId ? (ids.shift() ?? '') : segment))
  return [...above, ...ids]
}

/**
 * The reverse of `pathIn`: it drops the pattern's fixed segments and keeps the wildcards' ids and
 * the record's own.
 */
function idIn({ collection }: CollectionRules, path: Path): string {
  const pattern = patternSegments(collection)
  return path.filter((_, n) => n >= pattern.length || pattern[n] === anyId).join('/')
}

const recordsInPage = 200

/** Those after the record of this id. */
export async function readPage(
  store: DocumentStore,
  documents: Documents,
  rules: CollectionRules,
  after: string,
): Promise<Stored<object>[]> {
  const { inBackup } = rules.lifecycle
  const pattern = patternSegments(rules.collection)
  const collections = pattern.includes(anyId) ? await store.collectionsOf(rules.collection) : [pattern]
  const textOf = (collection: Path) => collection.join('/')
  const last = after ? pathIn(rules, after) : []
  const [lastCollection, lastId] = [textOf(last.slice(0, -1)), last.at(-1) ?? '']

  const page: Stored<object>[] = []
  // Sorted by the same comparison that skips collections below, or a later page could miss some or
  // repeat them.
  for (const collection of collections.toSorted((a, b) => (textOf(a) < textOf(b) ? -1 : 1))) {
    if (page.length === recordsInPage) break
    if (textOf(collection) < lastCollection) continue
    // Only the collection where the last page ended goes on after `lastId`; those behind it start
    // from their first record.
    const isAhead = where(documentId, '>', textOf(collection) === lastCollection ? lastId : '')
    const rest = limitTo(recordsInPage - page.length)
    for (const record of await documents.list<Data>(collection, [isAhead, orderBy(documentId), rest])) {
      // The full id is set after the spread, so it replaces the record's bare one, which would not
      // tell its parent.
      const copy = typeof inBackup === 'function' ? inBackup(record) : record
      page.push({ ...copy, id: idIn(rules, [...collection, record.id]) })
    }
  }
  return page
}

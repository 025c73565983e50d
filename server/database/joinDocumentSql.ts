import { escapeIdentifier, escapeLiteral } from 'pg'
import type { Path } from '@/core/database/documents'

/** Joins one document to a query over another table. `<alias>.data` is its JSON as text, null when it is missing. */
export function joinDocumentSql(alias: string, collection: Path, idSql: string): string {
  const row = escapeIdentifier(alias)
  return `left join documents ${row} on ${row}.collection = ${escapeLiteral(collection.join('/'))} and ${row}.id = ${idSql}`
}

// What a person finds of his own in a write that the server has refused.
import type { Write } from '@/core/database/query'
import { leadsCollection } from '@/core/database/paths'
import type { LateArrival } from '@/platform/database'

/** The fields in which people write, in whatever record they stand. */
const writtenFields =
  /^(?:name|fullName|companyName|fromName|phone|fromPhone|title|topic|question|content|text|notes?|helperNote|stickyNote|summary|answer|comment|description|details|reason|message|tresc|opis|co)$/

/** The day and the hour of an appointment, and not the moment at which something was written or a call was made. */
const isTerm = (text: string, field: string) => field !== 'day' && /^(?:\d{4}-\d\d-\d\d|\d\d:\d\d)$/.test(text)

/** In the order in which he wrote them. `over` holds what stood there before. */
function wordsIn(value: unknown, field = ''): string[] {
  if (typeof value === 'string')
    return (writtenFields.test(field) && value.trim()) || isTerm(value, field) ? [value.trim()] : []
  if (Array.isArray(value)) return value.flatMap((item) => wordsIn(item, field))
  if (typeof value !== 'object' || value === null) return []
  return Object.entries(value).flatMap(([name, inner]) =>
    name === 'over' ? [] : wordsIn(inner, name === 'items' ? field : name),
  )
}

export function refusedWords(writes: readonly Write[], hasHistory = true): string {
  const words = writes.flatMap((write) => {
    if (write.kind === 'delete') return []
    if (write.kind !== 'update') return wordsIn(write.data)
    return write.fields.flatMap(([path, value]) =>
      path[0] === 'over' || (path[0] === 'history' && !hasHistory) ? [] : wordsIn(value, path.at(-1)),
    )
  })
  return [...new Set(words)].join('\n')
}

const fieldsOf = (write: Write) => (write.kind === 'update' ? write.fields.map(([[name]]) => name) : [])

/** The sentence for what gives way to newer work of others with the same client. */
export function outdatedWork(writes: readonly Write[]): string | null {
  const fields = writes.filter(({ path }) => path[0] === leadsCollection).flatMap(fieldsOf)
  if (fields.includes('agentOver')) return 'sek.App.przekazanieCofniete'
  return fields.includes('deleted') ? 'sek.App.archiwizacjaCofnieta' : null
}

/** The client in the trash for whom he has written something that he didn't see there. */
export function notedInTrash({ writes, documents }: LateArrival): string | undefined {
  const fields = writes.flatMap(fieldsOf)
  if (!fields.includes('history') || fields.includes('deleted')) return undefined
  return documents.find(({ path, record }) => path[0] === leadsCollection && record?.deleted)?.path[1]
}

/** The client whom the write is about, by his own record or by the name that another bears. A message is named by its reader. */
export function clientOfWrites(writes: readonly Write[]): { leadId?: string; leadName?: string } {
  for (const write of writes) {
    if (write.path[0] === leadsCollection) return { leadId: write.path[1] }
    if (write.kind === 'delete') continue
    const data =
      write.kind === 'update' ? Object.fromEntries(write.fields.map(([path, value]) => [path[0], value])) : write.data
    const { leadId, leadName, recipientEmail } = data as Record<string, unknown>
    if (typeof leadId === 'string' && leadId)
      return { leadId, leadName: typeof leadName === 'string' ? leadName : undefined }
    if (typeof recipientEmail === 'string' && recipientEmail.includes('@')) return { leadName: recipientEmail }
  }
  return {}
}

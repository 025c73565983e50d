// Nothing that a browser sends is used before it has passed through here.
import { z } from 'zod'
import { ServerTime, type Condition, type Path } from '@/core/database/documents'
import type { Query } from '@/core/database/query'
import { invalidArgument, storableText } from '@/core/database/storedValues'
import { isModestJson } from '@/core/limits/isModestJson'
import { limits } from '@/core/database/wire'
import { checkPath, collectWrites, type Write } from '@/core/database/writes'

const longestQueryText = 200_000
/**
 * How many `and`, `or` and `not` may lie around a comparison: eight nested `not` pass, a ninth is
 * refused.
 */
const deepestCondition = 8
const highestLimit = 10_000

/** Stops at the first fault. `z.array` goes on and lists them all, which takes seconds where everything is wrong. */
function listOf<T>(item: z.ZodType<T>, most = Infinity): z.ZodType<T[]> {
  // The length is compared before any item is parsed, so an overlong list costs nothing more.
  // After a fault `items` is shorter than the list: with a bad second item of three it holds one,
  // and the lengths differ. What comes out are the parsed items, not the ones sent, so transforms
  // inside `item` take effect.
  return z.unknown().transform((list, context) => {
    const items: T[] = []
    if (Array.isArray(list) && list.length <= most) {
      for (const one of list) {
        const { success, data } = item.safeParse(one)
        if (!success) break
        items.push(data)
      }
      if (items.length === list.length) return items
    }
    context.addIssue('Not such a list')
    return z.NEVER
  })
}

const number = z.uint32()
const version = z.int().nonnegative()
/**
 * Two parts of 1 to 40 word characters or hyphens around a colon, such as `tab-1:17`.
 * `answerEntry` puts the id into its JSON unescaped, so no character that JSON would have to
 * escape may be let in here.
 */
const entryId = z.string().regex(/^[\w-]{1,40}:[\w-]{1,40}$/)
/** Of a whole long list: by a schema they would take half a second. */
const versionsHeld = z.custom<[id: string, version: number][]>(
  (held) =>
    Array.isArray(held) &&
    held.every(
      (one) =>
        Array.isArray(one) &&
        one.length === 2 &&
        typeof one[0] === 'string' &&
        storableText(one[0]) === one[0] &&
        Number.isSafeInteger(one[1]) &&
        one[1] >= 0,
    ),
)

/** What is wrong inside an entry or a query refuses only that, so those are looked at later. */
const entry = z.object({
  id: entryId,
  writes: z.unknown(),
  after: listOf(entryId, limits.writesInEntry).optional(),
  read: z.unknown().optional(),
  madeAt: z.number().optional(),
})

const message = z.discriminatedUnion('t', [
  z.object({ t: z.literal('hello'), token: z.string().max(4096) }),
  z.object({
    t: z.literal('listen'),
    q: number,
    query: z.unknown(),
    resume: z.object({ view: z.string(), position: version }).optional(),
    held: z.object({ view: z.string(), versions: versionsHeld }).optional(),
  }),
  z.object({ t: z.literal('stop'), q: number }),
  z.object({ t: z.literal('get'), n: number, path: z.unknown() }),
  z.object({ t: z.literal(['read', 'count']), n: number, query: z.unknown() }),
  z.object({
    t: z.literal('write'),
    n: number,
    entries: listOf(entry, limits.entriesInMessage),
    sentAt: z.number().optional(),
  }),
  z.object({ t: z.literal('ping') }),
])

export type Message = z.infer<typeof message>
export type ListenMessage = Extract<Message, { t: 'listen' }>
/**
 * The messages with an `n`: get, read, count and write. A new kind that has one becomes a call by
 * itself and then needs a case in `answerCall`.
 */
export type CallMessage = Extract<Message, { n: number }>
export type UncheckedEntry = z.infer<typeof entry>

/** Null for what no client of ours would send. */
export function parseMessage(text: string): Message | null {
  // Judged on the text, before `JSON.parse` builds anything from it.
  if (!isModestJson(text, limits.message)) return null
  try {
    return message.parse(JSON.parse(text))
  } catch {
    return null
  }
}

/**
 * Returns what the schema made of the value, not the value itself: keys that the schema does not
 * name are gone, and times have become `ServerTime`. The error names only `what`, without the
 * details that zod found.
 */
function checked<T>(schema: z.ZodType<T>, value: unknown, what: string): T {
  const result = schema.safeParse(value)
  if (!result.success) throw invalidArgument(`Bad ${what}`)
  return result.data
}

const field = z.string().max(200)
const time = z.object({ $time: z.number() }).transform(({ $time }) => new ServerTime($time))
/**
 * Of objects only `{ $time: … }` fits, and it comes out as a `ServerTime`; lists do not fit at
 * all.
 */
const value = z.union([z.null(), z.boolean(), z.number(), z.string(), time])

/**
 * Builds a schema of finite depth instead of one that refers to itself, so the nesting of a
 * condition is bounded by the schema. At depth 0 `part` accepts nothing: `not` is then impossible,
 * while `and` and `or` pass only with empty `parts`.
 */
function conditionOfDepth(depth: number): z.ZodType<Condition> {
  const part = depth === 0 ? z.never() : conditionOfDepth(depth - 1)
  return z.union([
    z.boolean(),
    z.discriminatedUnion('op', [
      z.object({ op: z.literal(['==', '<', '<=', '>', '>=', 'array-contains']), field, value }),
      z.object({ op: z.literal('in'), field, values: listOf(value) }),
      z.object({ op: z.literal(['and', 'or']), parts: listOf(part) }),
      z.object({ op: z.literal('not'), part }),
    ]),
  ])
}

/**
 * A limit above the highest is refused, not lowered; 0 is allowed.
 */
const query = z.object({
  collection: listOf(z.string()),
  where: conditionOfDepth(deepestCondition),
  order: z.object({ orderBy: field, direction: z.enum(['asc', 'desc']) }).optional(),
  limit: z.int().min(0).max(highestLimit).optional(),
  id: z.string().optional(),
})

export function checkedQuery(unchecked: unknown): Query {
  // Measured before the schema runs, so that an oversized query is not walked through.
  // `JSON.stringify(undefined)` gives no string, hence the null in its place; a missing query then
  // fails in `checked`.
  if (JSON.stringify(unchecked ?? null).length > longestQueryText) throw invalidArgument('The query is too long')
  const asked = checked(query, unchecked, 'query')
  // Called only for the error it may throw; its result is not needed. With an `id` the two
  // together must also make the path of a document.
  checkPath(asked.collection, 'collection')
  if (asked.id !== undefined) checkPath([...asked.collection, asked.id], 'document')
  return asked
}

/** For the ways of reading that know only lists. */
export function checkedListQuery(unchecked: unknown): Query {
  const asked = checkedQuery(unchecked)
  if (asked.id !== undefined) throw invalidArgument('Not the query of a list')
  return asked
}

const path = listOf(z.string())
const writes = listOf(
  z.discriminatedUnion('kind', [
    z.object({ kind: z.literal(['create', 'set', 'merge']), path, data: z.custom<object>() }),
    z.object({ kind: z.literal('update'), path, fields: z.array(z.unknown()) }),
    z.object({ kind: z.literal('delete'), path, over: z.record(z.string(), z.string()).optional() }),
  ]),
  limits.writesInEntry,
)
const versionsRead = listOf(z.tuple([path, version]), limits.writesInEntry)

/**
 * Replays the entry on a collector in the order sent. The first fault throws, and `requestOf`
 * turns that into a refusal of this entry alone. A missing `read` counts as an empty list.
 */
export function checkedEntry(unchecked: UncheckedEntry): { writes: Write[]; read: [Path, number][] } {
  const writer = collectWrites()
  for (const write of checked(writes, unchecked.writes, 'writes')) {
    if (write.kind === 'delete') writer.delete(write.path, write.over)
    else if (write.kind === 'update') writer.update(write.path, write.fields)
    else if (write.kind === 'create') writer.create(write.path, write.data)
    else writer.set(write.path, write.data, { merge: write.kind === 'merge' })
  }
  const read = checked(versionsRead, unchecked.read ?? [], 'versions')
  return { writes: writer.writes, read: read.map(([segments, seen]) => [checkPath(segments, 'document'), seen]) }
}

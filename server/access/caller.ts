import { allOf, anyOf, DatabaseError, not, type Condition, type Data } from '@/core/database/documents'
import { toLowerTrimmed } from '@/core/contact/emails'
import { toFilter } from '@/core/database/filters'
import { invalidArgument } from '@/core/database/storedValues'
import { leadPath } from '@/core/database/paths'
import type { LeadFields } from '@/core/records/lead'
import type { Session } from '../accounts/session'
import {
  type DocumentChange,
  type Rights,
  type Trimming,
  type WriteContext,
  WrongFieldType,
} from '../database/contract'
import type { Actor } from './actor'
import { rulesOf } from './allRules'
import { areIds, changedFields } from './fields'
import { wrongField } from './fieldTypes'
import { worksOnLead } from './leads/leadRoles'
import type { Attempt, CollectionRules, Rules } from './rulesFor'

export type { Standing } from './actor'

/** Whoever stands behind an identity token. What he has of `Actor` is about his own account only. */
export interface Caller extends Actor, Rights {
  session: Session
  /** The account that a super administrator is visiting in a support session. */
  visits: Actor | null
  /** The accounts whose rights he has now: his own and the visited one; none when he is not in good standing. */
  actors: readonly Actor[]
}

type JudgedContext = WriteContext & Pick<Attempt, 'countSearch'>

type WriteRules = Pick<Rules<Data>, 'create' | 'change' | 'remove'>

/** Counts one more search for somebody by his address. False beyond the hour's limit. */
export type CountSearch = (uid: string) => Promise<boolean>

type Validity = Pick<Rights, 'dependsOn' | 'validUntil'>

export function toCaller(
  me: Actor,
  visits: Actor | null,
  session: Session,
  { countSearch, ...validity }: Validity & { countSearch: CountSearch },
): Caller {
  const actors = me.standing !== 'good' ? [] : visits ? [me, visits] : [me]
  const readers = (rules: CollectionRules) => (rules.supportGets === 'nothing' ? actors.slice(0, 1) : actors)

  const read: Rights['read'] = (collection) => {
    const rules = rulesOf(collection)
    if (!rules) return false
    if (me.standing !== 'good') return rules.outOfStanding?.read?.(me, collection) ?? false
    const isShut = rules.private || (visits && rules.supportGets === 'nothing')
    if (me.isSuperAdmin && !isShut) return true
    return sumOf(readers(rules).map((actor) => rules.read?.(actor, collection)))
  }

  return {
    ...me,
    ...validity,
    session,
    visits,
    actors,
    read,
    count: (collection) => sumOf([read(collection), ...actors.map((actor) => rulesOf(collection)?.count?.(actor))]),
    async readOnce(collection, asked, documents) {
      const rules = rulesOf(collection)
      const always = read(collection)
      if (always === true || !rules?.readOnce) return always
      const more = readers(rules).map(async (actor) => rules.readOnce?.(actor, asked, documents, collection))
      return sumOf([always, ...(await Promise.all(more))])
    },
    trimming(collection) {
      const rules = rulesOf(collection)
      if (!rules?.trim) return null
      const wholeForVisited = visits && allOf(rules.read?.(visits, collection) ?? false, not(shortRows(rules, visits)))
      return trimmingOf(rules, me, wholeForVisited ?? false)
    },
    isHeld: (collection) => me.standing === 'needs-second-factor' && !rulesOf(collection)?.outOfStanding,
    writesWait: comesBackBySigningIn(me),
    mayWriteIn(collection) {
      const { create, change, remove } = rulesGranted(me, rulesOf(collection))
      return !!(create ?? change ?? remove)
    },
    checkWrite: (change, context) =>
      checkWrite(me, actors, change, { ...context, countSearch: () => countSearch(me.uid) }),
  }
}

/** He was signed out everywhere or lacks his second factor, which says nothing against what he wrote before. */
function comesBackBySigningIn({ standing, profile }: Actor): boolean {
  return standing === 'needs-second-factor' || (standing === 'ended' && !!profile && !profile.isBlocked)
}

/** A sum that no row can meet is plainly `false`, which refuses the query instead of answering it with nothing. */
function sumOf(conditions: (Condition | undefined)[]): Condition {
  const sum = anyOf(...conditions.map((condition) => condition ?? false))
  const simplified = toFilter(sum)
  return typeof simplified === 'boolean' ? simplified : sum
}

function shortRows(rules: CollectionRules, actor: Actor): Condition {
  return rules.trim?.(actor)?.rows ?? false
}

function trimmingOf(rules: CollectionRules, me: Actor, exempt: Condition): Trimming | null {
  const short = rules.trim?.(me)
  if (!short) return null
  const appliesTo = allOf(short.rows, not(exempt))
  const rows = toFilter(appliesTo)
  if (rows === false) return null
  return {
    key: JSON.stringify([rows, short.variant]),
    appliesTo,
    hiddenFields: short.hiddenKeys ?? [],
    copy: (record, id) => short.copy(record, id) as Data,
  }
}

async function checkWrite(
  me: Actor,
  actors: readonly Actor[],
  change: DocumentChange,
  context: JudgedContext,
): Promise<Data | null> {
  const rules = rulesOf(change.path.slice(0, -1))
  const write = attemptOf(change, context, actors.length > 0 ? actors : [me])
  const isShut = actors.length > 1 && refusesVisitor(rules, write)
  if (rules && !isShut && namesOnlyTheWriter(rules, change, write)) {
    const granted = rulesGranted(me, rules)
    // In a support session the page writes as the visited person, so his rights are tried first.
    const writers = me.standing !== 'good' || rules.supportGets ? [me] : actors.toReversed()
    for (const writer of writers) {
      if (!(await allows(granted, writer, change, write)) || !(await mayNameClient(rules, writer, change, write)))
        continue
      const { before, after } = change
      checkFields(rules, change, write.changed)
      const completed = after && (await rules.complete?.(writer, after, { ...write, stored: before }))
      if (!completed) return after
      // What the server has joined may be longer than either part.
      const joined = Object.keys(completed).filter((name) => completed[name] !== after[name])
      if (joined.length > 0) checkFields(rules, { ...change, after: completed }, joined)
      return completed
    }
  }
  throw new DatabaseError('permission-denied')
}

function refusesVisitor({ refusesVisits = [] }: Partial<CollectionRules> = {}, write: Attempt): boolean {
  return refusesVisits === true || write.changesAny(...refusesVisits)
}

function rulesGranted(me: Actor, rules?: CollectionRules): WriteRules {
  return (me.standing === 'good' ? rules : rules?.outOfStanding) ?? {}
}

/** After the rights: nobody learns from it about a record that he may not write. */
function checkFields(
  { fields, longest, collection }: CollectionRules,
  { before, after }: DocumentChange,
  changed: readonly string[],
): void {
  const wrong = fields && after && wrongField(fields, before, after, changed)
  if (wrong) throw new WrongFieldType(collection, wrong)
  const length = longest && after ? JSON.stringify(after).length : 0
  // What was too long already may stay so, but not grow.
  if (longest && length > longest && length > JSON.stringify(before).length) {
    throw invalidArgument(`A record of ${collection} is too long`)
  }
}

function allows(rules: WriteRules, me: Actor, { before, after }: DocumentChange, write: Attempt) {
  if (after) return before ? rules.change?.(me, before, after, write) : rules.create?.(me, after, write)
  return before && rules.remove?.(me, before, write)
}

/** What names a client stands in his history and in the copy of his data, so a stranger may put nothing there. */
async function mayNameClient(
  { mayName = worksOnLead }: CollectionRules,
  writer: Actor,
  { after }: DocumentChange,
  write: Attempt,
): Promise<boolean> {
  if (!after?.leadId || !write.changesAny('leadId')) return true
  const lead = areIds(after.leadId) && (await write.after<LeadFields>(leadPath(after.leadId as string)))
  return !!lead && mayName(writer, lead)
}

function namesOnlyTheWriter(
  { authorFields = [] }: CollectionRules,
  { before, after }: DocumentChange,
  write: Attempt,
): boolean {
  const isLeftOpen = (name: string) => !before?.[name] && after?.[name] === null
  return (
    !after || authorFields.every((name) => !write.changesAny(name) || isLeftOpen(name) || write.isAuthor(after[name]))
  )
}

function attemptOf(change: DocumentChange, context: JudgedContext, authors: readonly Actor[]): Attempt {
  const changed = changedFields(change.before, change.after)
  return {
    before: (path) => context.before(path),
    after: (path) => context.after(path),
    list: (collection, constraints) => context.list(collection, constraints),
    batch: context.batch,
    now: context.now,
    author: authors[0],
    madeAt: context.madeAt,
    countSearch: () => context.countSearch(),
    path: change.path,
    id: change.id,
    changed,
    changesOnly: (...fields) => changed.every((name) => fields.includes(name)),
    changesAny: (...fields) => changed.some((name) => fields.includes(name)),
    isAuthor: (person) => authors.some(({ uid, email }) => person === uid || toLowerTrimmed(person) === email),
  }
}

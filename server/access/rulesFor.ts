import { allOf, type Condition, type Data, type Path } from '@/core/database/documents'
import type { LeadFields } from '@/core/records/lead'
import type { CollectionLayout, CollectionPattern, Reader, WriteContext } from '../database/contract'
import {
  type EndsWithClient,
  goneMark,
  isNotGone,
  keysOfLifecycle,
  type Lifecycle,
  openMattersOf,
  personal,
  underOwnUid,
} from '../lifecycle/lifecycle'
import type { Actor } from './actor'
import { field, ownId } from './conditions'
import type { FieldTypes } from './fieldTypes'

type Verdict = boolean | Promise<boolean>

/** The write that a rule judges. */
export interface Attempt extends WriteContext {
  path: Path
  id: string
  /** The top-level fields that it changes. Repeating a stored value is no change. */
  changed: readonly string[]
  changesOnly(...fields: string[]): boolean
  changesAny(...fields: string[]): boolean
  /** Who is signed in, also in a support session. */
  author: Actor
  /** Whether a uid or an e-mail is the writer's; in a support session, of either account. */
  isAuthor(person: unknown): boolean
  /** Where the verdict tells whether an address has an account: counts with his searches, false beyond their limit. */
  countSearch(): Promise<boolean>
}

/** The shortened copy that a person gets of some rows. Never shorten what he may write: lists are written back whole. */
export interface ShortCopy<T> {
  rows: Condition
  /** Whatever `copy` depends on beside the record; readers who differ only in other things share their deliveries. */
  variant?: unknown
  /** Keys that `copy` leaves out and that a query must not probe. */
  hiddenKeys?: readonly string[]
  copy(record: T, id: string): object
}

/** What is not named here is refused. A super administrator reads everything that is not `private`. */
export interface Rules<T> extends Omit<CollectionLayout, 'collection' | 'keys'> {
  /** What becomes of its records when a client, a person or an office goes, and which exports hold them. */
  lifecycle: Lifecycle
  keys?: readonly string[]
  read?(me: Actor, collection: Path): Condition
  /** More rows, for reads that are not live: this may look at the query and at other documents. */
  readOnce?(me: Actor, asked: Condition, documents: Reader, collection: Path): Condition | Promise<Condition>
  /** More rows, which he may only count. */
  count?(me: Actor): Condition
  trim?(me: Actor): ShortCopy<T> | null

  create?(me: Actor, record: T, write: Attempt): Verdict
  change?(me: Actor, before: T, after: T, write: Attempt): Verdict
  remove?(me: Actor, record: T, write: Attempt): Verdict
  /** What the server adds to a write that was allowed. */
  complete?(me: Actor, record: T, write: Attempt & { stored: T | null }): T | Promise<T>
  /** Fields that must name the writer whenever a write gives them a value. */
  authorFields?: readonly string[]
  /** The clients whom he may name in a record's `leadId`; those he works on, unless this says otherwise. */
  mayName?(me: Actor, lead: LeadFields): boolean

  private?: true
  /** Limits what a support session gets of the visited account's rights. */
  supportGets?: 'nothing' | 'reading'
  /** What reaches others, so that no visitor writes it in a support session; or the fields that he leaves as they are. */
  refusesVisits?: true | readonly string[]
  /** The few rights of an account that is not in good standing. */
  outOfStanding?: Pick<Rules<T>, 'read' | 'create'>
  /** Checked at every write from a client, so that no record breaks the screens and jobs that read it. */
  fields?: FieldTypes<Omit<T, 'id'>>
  /** How long a record's JSON may be, where the database would take more. */
  longest?: number
}

/** A collection that clients may write must say what its fields hold. */
type FieldsOfWritable<T> = { create?: never; change?: never } | Required<Pick<Rules<T>, 'fields'>>

export interface CollectionRules<T = Data> extends Rules<T> {
  collection: CollectionPattern
}

export function rulesFor<T = Data>(
  collection: CollectionPattern,
  rules: Rules<T> & EndsWithClient<T> & FieldsOfWritable<T>,
): CollectionRules<T> {
  const { lifecycle, keys = [] } = rules
  const complete = { ...rules, keys: [...new Set([...keys, ...keysOfLifecycle(lifecycle)])] }
  return { ...(openMattersOf(lifecycle) ? withoutGone(complete) : complete), collection }
}

function withoutGone<T>(rules: Rules<T>): Rules<T> {
  return {
    ...rules,
    keys: [...(rules.keys ?? []), goneMark],
    read: (me, collection) => allOf(rules.read?.(me, collection) ?? false, isNotGone),
  }
}

/** A collection that only functions and jobs touch. */
export function serverOnly(
  collection: CollectionPattern,
  layout: Pick<Rules<Data>, 'lifecycle'> & Partial<Omit<CollectionLayout, 'collection'>>,
): CollectionRules {
  return rulesFor(collection, { ...layout, private: true })
}

/** Rules for one document a person, under his uid. */
export const ownDocument = {
  lifecycle: { ...underOwnUid, inHand: 'namesNobody' },
  read: (me) => ownId.is(me.uid),
  create: (me, _record, write) => write.id === me.uid,
  change: (me, _before, _after, write) => write.id === me.uid,
  remove: (me, _record, write) => write.id === me.uid,
} satisfies Rules<unknown>

/** Rules for records that belong to the person whose uid or e-mail stands in one of their fields. */
export function ownedBy(name: string, identity: 'uid' | 'email'): Rules<Data> {
  const isOwn = (me: Actor, record: Data) => record[name] === me[identity]
  return {
    lifecycle: { ...personal((leaver) => field(name).is(leaver[identity])), inHand: 'namesNobody' },
    keys: [name],
    indexes: [[name]],
    read: (me) => field(name).is(me[identity]),
    create: isOwn,
    change: (me, before, after) => isOwn(me, before) && isOwn(me, after),
    remove: isOwn,
  }
}

/** For `fields`: whatever he writes can only spoil his own screen. */
export const readByOwnerOnly = {}

export const superAdminWrites = {
  create: (me) => me.isSuperAdmin,
  change: (me) => me.isSuperAdmin,
  remove: (me) => me.isSuperAdmin,
} satisfies Partial<Rules<unknown>>

/** One rule for a record that is written whole, whether or not it is there already. */
export function setWhole<T>(rule: NonNullable<Rules<T>['create']>): Pick<Rules<T>, 'create' | 'change'> {
  return { create: rule, change: (me, _before, after, write) => rule(me, after, write) }
}

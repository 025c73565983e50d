import type { Path } from '@/core/database/documents'
import type { Write } from '@/core/database/writes'
import type { Follower, Rights } from '../contract'
import type { Address } from '../storage/address'
import type { StoredDocument } from '../storage/StoredDocument'

/** Writes that happen together or not at all. */
export interface WriteRequest {
  /** Null for the server itself. */
  rights: Rights | null
  writes: readonly Write[]
  read?: readonly (readonly [path: Path, version: number])[]
  /** Chosen by a browser. A request with an id happens once, however often it comes. */
  id?: string
  /** By the server's clock, also where it has waited on its device. */
  madeAt?: number
  /** How long the browser's message was. */
  bytes?: number
  /** The followers that make their copies of this document anew. */
  renewal?: { path: Path; followers: readonly Follower[] }
  /** It leaves documents that are there as they are, and its followers send nobody a message. */
  restores?: true
  /** It is refused already, and only its answer has to be kept. */
  refusal?: Error
}

/** A document that a plan has looked at, and perhaps changes. */
export interface Step extends Address {
  key: string
  seen: StoredDocument | null
  /** Undefined when it is only read, null when it is deleted. */
  next?: Omit<StoredDocument, 'version'> | null
}

/** What a request comes to, a refusal too, provided that every document is still as it was seen. */
export interface Plan {
  steps: Step[]
  refusal?: unknown
  answer?: { uid: string; id: string; code: string | null }
}

/** The transaction that carried a plan out, and the version of what it wrote. */
export interface Commit {
  xid: number
  version: number
}

export function documentAfter({ seen, next }: Step, { version }: Commit): StoredDocument | null {
  return next === undefined
    ? seen
    : next && { id: next.id, version, keys: next.keys, data: next.data, marks: next.marks }
}

// What the document store offers to the rest of the server, and what it asks of rights and of jobs.
import {
  DatabaseError,
  type Changes,
  type Condition,
  type Constraint,
  type Data,
  type Path,
  type Stored,
  type Transaction,
  type Writer,
} from '@/core/database/documents'

export interface Reader {
  find<T>(path: Path): Promise<Stored<T> | null>
  list<T>(collection: Path, constraints?: readonly Constraint[]): Promise<Stored<T>[]>
}

/** The documents as one caller may see and change them, or as the server itself, which may do everything. */
export interface Documents extends Reader {
  count(collection: Path, constraints?: readonly Constraint[]): Promise<number>
  ids(collection: Path, constraints?: readonly Constraint[]): Promise<string[]>
  /** About how much text they hold. */
  bytes(collection: Path, constraints?: readonly Constraint[]): Promise<number>
  /** Gives the new id. */
  add(collection: Path, data: object): Promise<string>
  set(path: Path, data: object, options?: { merge?: boolean }): Promise<void>
  update(path: Path, changes: Changes): Promise<void>
  delete(path: Path): Promise<void>
  batch(write: (batch: Writer) => void): Promise<void>
  transaction<R>(run: (tx: Transaction) => Promise<R>): Promise<R>
}

/**
 * Names collections in rules and followers: `klienci`, or `D/users` under the app's data path. An asterisk in place of
 * an id stands for any id.
 */
export type CollectionPattern = string

/** One document's part of a write. `before` is null when it is created, `after` when it is deleted. */
export interface DocumentChange<T = Data> {
  path: Path
  id: string
  before: T | null
  after: T | null
}

/** What a write rule may look at beside its own document. It reads with the server's rights, inside the write. */
export interface WriteContext {
  /** A document as it is stored before this write. */
  before<T>(path: Path): Promise<Stored<T> | null>
  /** A document as it will be after the whole batch. */
  after<T>(path: Path): Promise<Stored<T> | null>
  /** As stored before this write. */
  list: Reader['list']
  /** Everything the batch changes. */
  batch: readonly DocumentChange[]
  now: number
  /** By the server's clock, when its author wrote it: before `now`, where it has waited without a connection. */
  madeAt: number
}

/** Some readers get a shortened copy. Readers with the same `key` must get the same copy of every document. */
export interface Trimming {
  key: string
  /** The rows that this reader gets shortened; the others he gets whole. */
  appliesTo: Condition
  /** Filtering or ordering by one of these is refused when the query can reach a shortened row. */
  hiddenFields: readonly string[]
  copy(record: Data, id: string): Data
}

/** A write from a client gives a field a value of the wrong type. The log names the field; the client gets the code. */
export class WrongFieldType extends DatabaseError {
  constructor(collection: CollectionPattern, field: string) {
    super('invalid-argument', `"${field}" of ${collection} cannot hold such a value`)
  }
}

/** Who is asking, as far as the store needs to know. `server/access` makes these. */
export interface Rights {
  uid: string
  /** Which rows of a collection he may read; `false` refuses the query. */
  read(collection: Path): Condition
  /** Which rows he may count; at least those he may read. */
  count(collection: Path): Condition
  /**
   * For a read by id or a list read once, never for a live query: a wider condition that may depend on other
   * documents and on the query's own condition (for a read by id: the equalities of the stored document's keys).
   */
  readOnce(collection: Path, asked: Condition, documents: Reader): Promise<Condition>
  trimming(collection: Path): Trimming | null
  /** His live queries on this collection wait, unanswered and unrefused, until his rights change. */
  isHeld(collection: Path): boolean
  /** What he writes is not judged yet: it stays on his device until his rights change, or until he signs in again. */
  writesWait: boolean
  /** Whether there is anything in a collection that he may write. If not, he is refused before his write is worked out. */
  mayWriteIn(collection: Path): boolean
  /**
   * Throws `permission-denied`, or `invalid-argument` for a field of the wrong type; else gives the document to store,
   * which the server may have completed.
   */
  checkWrite(change: DocumentChange, context: WriteContext): Promise<Data | null>
  /** The rights are worked out anew when a document matches one of these before or after a change… */
  dependsOn: readonly { collection: Path; where: Condition }[]
  /** …and at this moment. */
  validUntil: number
}

/** What the store keeps of a collection beside its documents. */
export interface CollectionLayout {
  collection: CollectionPattern
  /** Every field that a rule, a filter or an order names; dotted for nested ones. Any other is `invalid-argument`. */
  keys: readonly string[]
  /** For collections that grow: each entry is one index over these keys, in this order. */
  indexes?: readonly (readonly string[])[]
  /** Keys that hold lists and are asked with `array-contains`. */
  listIndexes?: readonly string[]
  /** Read by the ten thousand: its JSON is stored in ASCII, which server and browser decode several times as fast. */
  isReadInBulk?: boolean
}

/** Keeps other documents in step with a write, inside its transaction and with the server's rights. */
export interface Follower<T = Data> {
  collection: CollectionPattern
  /**
   * The form of the copies it keeps. Raise it when the code gives them another one: at the next start they are made
   * anew, from every document as if it were just created. Null when it keeps none, and only answers to changes.
   */
  copyFormat: number | null
  /** It sends people messages, so it is not told of records that are restored from a backup. */
  tellsPeople?: true
  /** Runs after the rights were checked and before any `follow`; gives the document to store. */
  complete?(change: DocumentChange<T> & { after: T }, reader: Reader): T | Promise<T>
  /** Its writes have followers in turn. `authorUid` is null for the server's own writes. */
  follow?(change: DocumentChange<T>, tx: Transaction & Reader, authorUid: string | null): void | Promise<void>
}

export interface DocumentStore {
  asServer: Documents
  /** The collections with documents that a pattern stands for. */
  collectionsOf(pattern: CollectionPattern): Promise<Path[]>
  as(rights: Rights): Documents
  /** Tells of committed changes to a collection, also of those made through other servers. */
  watch(collection: Path, onChange: (id: string) => void): () => void
  /** Stores those of these records that are missing. What is stored stays as it is, and nobody gets a message. */
  restore(records: readonly (readonly [path: Path, data: object])[]): Promise<void>
  /** Has these followers make their copies anew. A document that one of them fails on is logged and passed over. */
  renewCopies(followers: readonly Follower[]): Promise<void>
  close(): Promise<void>
}

/** Gives the rights behind an identity token, freshly read; null when the token is unknown or has run out. */
export type Identify<R extends Rights = Rights> = (token: string) => Promise<R | null>

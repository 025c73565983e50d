// What browser and server say to each other about documents. Everything is JSON; times travel as `{"$time": ms}`.
import type { Data, DatabaseErrorCode, Path } from './documents'
import type { Query } from './query'
import type { Write } from './writes'

/** One WebSocket a tab. */
export const socketPath = '/db/live'

/**
 * `POST` a `Query` as JSON with `Authorization: Bearer <token>`. The answer is lines of JSON: a `ListMark`, then one
 * `Row[]` a block, then `null`; without that last line it broke off. Listen with `resume` set to the mark afterwards.
 * A refusal has a status of 400 or more and the body `{ code }`.
 */
export const listPath = '/db/list'

/** The most rows in a block, and in a first delivery over the socket. */
export const blockSize = 500
/** The top of a long list: enough to fill a screen, and there at once. */
export const topSize = 50

export const limits = {
  entriesInMessage: 100,
  writesInEntry: 2000,
  /** A message beyond these closes the socket, so none must ever lie in the queue. */
  messageBytes: 8 * 2 ** 20,
  message: { values: 250_000, depth: 60 },
  entry: { values: 100_000, depth: 50 },
  /** All that is taken in before the first message is complete. */
  greetingBytes: 8 * 1024,
  documentBytes: 3 * 2 ** 20,
  listsOnConnection: 300,
}

/** The socket closes with this code when the token is unknown or has run out. Do not come back with the same one. */
export const unauthenticatedClose = 4001

/**
 * A document as this reader gets it. Without data it is missing, or has left the list. A document's version only
 * grows, also across a deletion, and never comes up again, even after a restore; 0 stands for "missing" in a read.
 *
 * `contains` holds the id of the latest write of each recent sender. A queue goes out in order, so a row that names
 * one of its entries contains the earlier ones too: none of them may be laid over it again.
 */
export type Row = [id: string, version: number, data: Data | null, contains?: string[]]

/** How far a list has been told. Store both with its rows, and replace both with each delivery. */
export interface ListMark {
  /** Opaque: names the query together with the reader's rights. */
  view: string
  /** The list has heard of every write whose `Answer.at` is lower. */
  position: number
}

/** Writes that happen together or not at all, exactly once however often they are sent. */
export interface Entry {
  /** `<sender>:<unique>`, each 1 to 40 of `[A-Za-z0-9_-]`. The sender names the queue and lasts as long as it does. */
  id: string
  writes: Write[]
  /** Earlier entries that this one builds on: when one of them was refused, so is this, with `aborted`. */
  after?: string[]
  /** What a transaction has read (0: missing). Another version now means `aborted`; try again under a new id. */
  read?: [path: Path, version: number][]
  /** By the device's clock, when it went into the queue. */
  madeAt?: number
}

/**
 * Final, and the same when asked again. It can come before or after the change reaches a list, so its rows never go
 * among a list's own: show them in their place until the list has that version or its position has passed `at`.
 */
export type Answer =
  | { id: string; code: DatabaseErrorCode }
  /** `rows`: each written document as it is now; without data when it is deleted or the writer may not read it. */
  | { id: string; at: number; rows: [path: Path, row: Row][] }

/** `q` names one listening, `n` one call. The client counts both up and never uses one twice on a connection. */
export type FromClient =
  /** The first message, and only once: a new token needs a new connection. Others may follow without waiting. */
  | { t: 'hello'; token: string }
  /**
   * With nothing held, neither `resume` nor `held`. With a complete copy, `resume`. After `compare`, and at once for a
   * list with a limit or a single document, `held`: the versions of the rows, and the view under which they came.
   * A query that the server holds back (see `Rights.isHeld`) is not answered until it may be.
   */
  | { t: 'listen'; q: number; query: Query; resume?: ListMark; held?: Held }
  | { t: 'stop'; q: number }
  /** Answered with `rows`: exactly one, `[id, 0, null]` when the document is missing. */
  | { t: 'get'; n: number; path: Path }
  /** Answered with `rows`, in the query's order. */
  | { t: 'read'; n: number; query: Query }
  | { t: 'count'; n: number; query: Query }
  /**
   * The entries run one after the other. Separate messages run side by side, so a queue sends one at a time. With `sentAt`,
   * by the same clock as their `madeAt`, the server knows how long each has waited, however wrong that clock is.
   */
  | { t: 'write'; n: number; entries: Entry[]; sentAt?: number }
  | { t: 'ping' }

export interface Held {
  view: string
  versions: [id: string, version: number][]
}

/**
 * Apply deliveries in the order they come, without comparing versions: the server never goes back. The first for a `q`
 * always comes, even without rows, and makes the list complete and confirmed: it is the difference to what the
 * `listen` said it holds. Rows are in no order.
 */
export interface Delivery extends ListMark {
  rows: Row[]
  /** Only with a limit: the ids of all rows of the list. Whatever else is held has left it. */
  members?: string[]
}

/**
 * Text frames hold one of these. A long one comes as a binary frame instead: its `q` or `n` in four bytes (big-endian),
 * then the message without that field, compressed for `DecompressionStream('deflate')`. Keep the order of frames.
 */
export type FromServer =
  | { t: 'welcome'; uid: string }
  | ({ t: 'changes'; q: number } & Delivery)
  /** Ahead of `fetch`: the first rows in the query's order, to be shown until the whole list has come. */
  | { t: 'top'; q: number; rows: Row[] }
  /** Ends `q`: the list is long, get it from `listPath`. Only in answer to a `listen` that holds nothing. */
  | { t: 'fetch'; q: number }
  /**
   * Ends `q`, at any time (rights have changed, the position is too old): keep the rows, listen anew with `held`. Of
   * another history is what was told before the database was restored: drop the copy too, but keep the queue.
   */
  | { t: 'compare'; q: number; isOfOtherHistory?: true }
  /** Ends `q`, at any time. After `unavailable` keep the rows and listen anew a little later; any other is final. */
  | { t: 'refused'; q: number; code: DatabaseErrorCode }
  /** Now and then: these lists have been told everything up to `position`. */
  | { t: 'position'; position: number; lists: number[] }
  | { t: 'rows'; n: number; rows: Row[] }
  | { t: 'count'; n: number; count: number }
  /** One for each entry, in their order. */
  | { t: 'answers'; n: number; answers: Answer[] }
  /** The call as a whole. Of a `write`, any entries may have happened: send them again under the same ids. */
  | { t: 'failed'; n: number; code: DatabaseErrorCode }
  | { t: 'pong' }

/** The field that the four bytes of a binary frame stand for. */
export function numberField(type: FromServer['t']): 'q' | 'n' {
  return type === 'changes' || type === 'top' ? 'q' : 'n'
}

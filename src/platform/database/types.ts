import type { Data, DatabaseError, Path, Stored } from '@/core/database/documents'
import type { Write } from '@/core/database/query'

export type Stop = () => void
export type OnError = (error: DatabaseError) => void

interface Delivery {
  /** The server has not confirmed this picture yet. */
  fromCache: boolean
  /** It shows own writes that the server has not answered yet. */
  hasPendingWrites: boolean
}

export interface DocumentDelivery<T> extends Delivery {
  record: Stored<T> | null
}

export interface RecordChange<T> {
  kind: 'added' | 'modified' | 'removed'
  record: Stored<T>
}

export interface ListDelivery<T> extends Delivery {
  /** A new array after each change; unchanged records stay the same objects. */
  records: Stored<T>[]
  /** Against this listener's last delivery; in the first, everything is added. */
  changes: RecordChange<T>[]
  /** False while the blocks of a long list are still coming, and offline for a list that the device lacks. */
  isComplete: boolean
}

/** A write that had counted as done while it lay in the queue, and that the server has now refused. */
export interface LateRefusal {
  error: DatabaseError
  paths: Path[]
  /** What they would have written. */
  writes: readonly Write[]
}

/** One that the server has taken now. */
export interface LateArrival {
  writes: readonly Write[]
  /** As they are with it; null for what is deleted, or not for its writer to read. */
  documents: readonly { path: Path; record: Data | null }[]
}

/** The server keeps a light copy of each document of one collection in another, under the same id. */
export interface LightCopies {
  of: Path
  in: Path
  /** The copy of a new document, as far as this device can tell. */
  copyOf(document: Data): Data
}

export interface DatabaseAccount {
  uid: string
  token: string
  /** The server no longer knows the token. */
  onTokenRefused?(): void
  /** In another tab, which has also ended what the database does here. */
  onSignedOutElsewhere?(): void
}

export interface DatabaseOptions {
  /** The server, such as `https://kelvo.example`. */
  address: string
  /** Databases of one name share copy and queue, as the tabs of a browser do. Without one nothing is stored. */
  storageName?: string
  /** Only the queue is stored. */
  withoutCopy?: boolean
  /** Here too a write shows once it counts as done, even if the server has yet to hear of it. */
  lightCopies?: readonly LightCopies[]
  /** Where there is no global one: the class of `ws`. */
  WebSocket?: new (address: string) => unknown
}

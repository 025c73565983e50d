import type { DatabaseErrorCode } from '@/core/database/documents'
import type { Held, ListMark } from '@/core/database/wire'
import { copyFor, missingRowText, rowText } from '../reading/copies'
import type { Selection } from '../reading/Selection'
import type { Sql } from '../storage/sql'
import type { StoredDocument } from '../storage/StoredDocument'
import type { Feed } from './Feed'
import { Frame } from './Frame'

/** What a list has to say of one document. Without the document: it has left. */
export interface News {
  id: string
  version: number
  document: StoredDocument | null
}

/** What a listener says he holds. */
export interface Start {
  resume?: ListMark
  held?: Held
}

export type Ending =
  | { t: 'fetch' }
  | { t: 'compare'; isOfOtherHistory?: true }
  | { t: 'refused'; code: DatabaseErrorCode }

export interface Listener {
  /** While his rights are being worked out anew, nothing may reach him. */
  isPaused(): boolean
  send(frame: Frame): void
  end(ending: Ending): void
  fail(error: unknown): void
}

export interface ListContext {
  sql: Sql
  feed: Feed
  selection: Selection
  view: string
}

/** One live query, matched, read and encoded once for all who listen to it. */
export interface SharedList {
  readonly size: number
  /** Settles when what this makes the server read has been read. */
  add(listener: Listener, start: Start): Promise<void>
  remove(listener: Listener): void
  /** What one or more whole writes did to the list's documents. */
  take(news: News[]): void
  /** Sends what has gathered for a listener, if he may have it now. */
  flush(listener: Listener): void
  /** Whether he has been told everything that the feed has handed on. */
  isUpToDate(listener: Listener): boolean
}

export function newsOf(document: StoredDocument): News {
  return { id: document.id, version: document.version, document }
}

export function deliveryFrame({ selection, view }: ListContext, position: number, news: News[], members?: string[]) {
  const rows = news.map(({ id, version, document }) =>
    document ? rowText(copyFor(selection.trim, document)) : missingRowText(id, version),
  )
  const head = JSON.stringify({ view, position, members }).slice(1, -1)
  return new Frame('changes', `${head},"rows":[${rows.join(',')}]`)
}

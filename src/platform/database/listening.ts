import { DatabaseError, type Constraint, type Path, type Stored } from '@/core/documents'
import { documentQuery, toQuery, type Query } from '@/core/query'
import { errorMessage } from '@/core/userError'
import { checkPath } from '@/core/writes'
import type { Listener } from './Audience'
import type { Database } from './Database'
import { logRefusal } from './errors'
import type { DocumentDelivery, ListDelivery, OnError, Stop } from './types'

/** After an error nothing more comes. Without a connection a document that the device lacks is waited for. */
export function listenDocument<T>(
  db: Database,
  path: Path,
  onDelivery: (delivery: DocumentDelivery<T>) => void,
  onError?: OnError,
): Stop {
  return listen(db, path, () => documentQuery(checkPath(path, 'document')), {
    onDelivery: ({ records, fromCache, hasPendingWrites }) =>
      onDelivery({ record: (records[0] ?? null) as Stored<T> | null, fromCache, hasPendingWrites }),
    onError,
  })
}

/** After an error nothing more comes. Records are shared with other listeners: never change one. */
export const listenList = listListening({ mayBeLong: false })

/** The same for a list that may hold thousands and has no limit: its download starts without asking how long it is. */
export const listenLongList = listListening({ mayBeLong: true })

function listListening({ mayBeLong }: { mayBeLong: boolean }) {
  return <T>(
    db: Database,
    collection: Path,
    constraints: readonly Constraint[],
    onDelivery: (delivery: ListDelivery<T>) => void,
    onError?: OnError,
  ): Stop => {
    const listener: Listener = { onDelivery: (delivery) => onDelivery(delivery as ListDelivery<T>), onError }
    return listen(db, collection, () => toQuery(checkPath(collection, 'collection'), constraints), listener, mayBeLong)
  }
}

function listen(db: Database, path: Path, checkedQuery: () => Query, listener: Listener, mayBeLong = false): Stop {
  let isStopped = false
  let stop: Stop | undefined
  db.session()
    .then((session) => {
      if (!isStopped) stop = session.listen(checkedQuery(), listener, mayBeLong)
    })
    .catch((error: unknown) => {
      if (isStopped) return
      logRefusal('listen', path, error)
      listener.onError?.(
        error instanceof DatabaseError ? error : new DatabaseError('invalid-argument', errorMessage(error)),
      )
    })
  return () => {
    isStopped = true
    stop?.()
  }
}

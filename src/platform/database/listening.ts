import { DatabaseError, type Constraint, type Path, type Stored } from '@/core/database/documents'
import { documentQuery, toQuery, type Query } from '@/core/database/query'
import { errorMessage } from '@/core/texts/userError'
import { checkPath } from '@/core/database/writes'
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
export function listenList<T>(
  db: Database,
  collection: Path,
  constraints: readonly Constraint[],
  onDelivery: (delivery: ListDelivery<T>) => void,
  onError?: OnError,
): Stop {
  return listen(db, collection, () => toQuery(checkPath(collection, 'collection'), constraints), {
    onDelivery: (delivery) => onDelivery(delivery as ListDelivery<T>),
    onError,
  })
}

function listen(db: Database, path: Path, checkedQuery: () => Query, listener: Listener): Stop {
  let isStopped = false
  let stop: Stop | undefined
  db.session()
    .then((session) => {
      if (!isStopped) stop = session.listen(checkedQuery(), listener)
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

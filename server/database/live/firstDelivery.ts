import { blockSize } from '@/core/database/wire'
import { columnsSql, measureDocuments, whereSql } from '../reading/selectionSql'
import { filterSql } from '../storage/filterSql'
import { transactionAt } from '../storage/eras'
import { reachesBackTo } from '../storage/pruneLog'
import type { StoredDocument } from '../storage/StoredDocument'
import { newsOf, type Ending, type ListContext, type News, type Start } from './SharedList'
import { heldVersions } from './views'

const mostBytesAtOnce = 2 * 2 ** 20

/** What a listener lacks of a list without a limit. Of two pieces of news about one document the later holds. */
export async function firstDelivery(list: ListContext, { resume, held }: Start): Promise<News[] | Ending> {
  if (held) return difference(list, heldVersions(held, list.view))
  if (resume) {
    const since = await transactionAt(list.sql, resume.position)
    if (since === null) return { t: 'compare', isOfOtherHistory: true }
    // The log does not know whether a single document that has not changed may still be read.
    const canResume = resume.view === list.view && list.selection.required === true
    return canResume ? changedSince(list, since) : { t: 'compare' }
  }
  const { count, bytes } = await measureDocuments(list.sql, list.selection, blockSize + 1)
  const isLong = count > blockSize || (bytes > mostBytesAtOnce && list.selection.required === true)
  return isLong ? { t: 'fetch' } : difference(list, new Map())
}

async function difference({ sql, selection }: ListContext, held: Map<string, number>): Promise<News[]> {
  const values: unknown[] = [[...held.keys()], [...held.values()]]
  const unlessHeld = `case when version = held_version and ${filterSql(selection.required, values)} then null else data end`
  const rows = await sql<StoredDocument | { id: string; data: null }>(
    `select ${columnsSql(selection, unlessHeld)}
     from documents left join unnest($1::text[], $2::bigint[]) as held(held_id, held_version) on held_id = id
     where ${whereSql(selection, values)}`,
    values,
  )
  const present = new Set(rows.map((row) => row.id))
  return [
    ...[...held].filter(([id]) => !present.has(id)).map(([id, version]) => ({ id, version, document: null })),
    ...rows.filter((row) => row.data !== null).map(newsOf),
  ]
}

/** Every change counts, not only the first: the listener may hold what belonged to the list in between. */
async function changedSince({ sql, selection }: ListContext, since: string): Promise<News[] | Ending> {
  const values: unknown[] = [since]
  const belongs = whereSql(selection, values)
  const rows = await sql<StoredDocument | { id: string; version: number; data: null }>(
    `select id, max(version)::float8 as version, null as keys, null as data, null as marks
     from changes where xid >= $1 and keys is not null and ${belongs} group by id
     union all
     select ${columnsSql(selection)} from documents
     where ${belongs} and id in (select id from changes where xid >= $1 and ${selection.scopeSql})`,
    values,
  )
  // Asked afterwards, because the log may be pruned at any moment.
  if (!(await reachesBackTo(sql, since))) return { t: 'compare' }
  return [
    ...rows.filter((row) => row.data === null).map(({ id, version }) => ({ id, version, document: null })),
    ...rows.filter((row) => row.data !== null).map(newsOf),
  ]
}

import { places } from '@/core/limits/places'
import type { Selection } from '../reading/Selection'
import type { Sql } from '../storage/sql'
import { keysPass, type Change } from '../storage/StoredDocument'
import type { Feed } from './Feed'
import { FilterIndex } from './FilterIndex'
import { LimitedList } from './LimitedList'
import type { Listener, News, SharedList, Start } from './SharedList'
import { WholeList } from './WholeList'

interface OpenList {
  list: SharedList
  selection: Selection
  unindex: () => void
}

export interface Subscription {
  view: string
  /** Settles after the first read, whether or not anybody still listens. */
  opened: Promise<void>
  flush(): void
  isUpToDate(): boolean
  stop(): void
}

/** One change can touch hundreds of lists with a limit, which must not take the database and the thread from others. */
const mostReadAgainAtOnce = 2

/** All live queries of this server. People share one wherever query and rights add up to the same view. */
export class LiveLists {
  private readonly byView = new Map<string, OpenList>()
  private readonly inPlace = places(mostReadAgainAtOnce)
  private readonly index = new FilterIndex<Omit<OpenList, 'unindex'>>()

  constructor(
    private readonly sql: Sql,
    private readonly feed: Feed,
  ) {}

  subscribe(selection: Selection, view: string, listener: Listener, start: Start): Subscription {
    const open = this.byView.get(view) ?? this.open(selection, view)
    const { list } = open
    return {
      view,
      opened: list.add(listener, start),
      flush: () => list.flush(listener),
      isUpToDate: () => list.isUpToDate(listener),
      stop: () => {
        list.remove(listener)
        if (list.size > 0 || this.byView.get(view) !== open) return
        this.byView.delete(view)
        open.unindex()
      },
    }
  }

  apply(changes: Change[]): void {
    const touched = new Map<SharedList, Map<string, News>>()
    for (const change of changes) {
      const { id, version, document } = change
      for (const { list, selection } of this.index.concernedBy(change)) {
        const news = { id, version, document: keysPass(selection.filter, id, document?.keys) ? document : null }
        touched.set(list, (touched.get(list) ?? new Map<string, News>()).set(id, news))
      }
    }
    for (const [list, news] of touched) list.take([...news.values()])
  }

  private open(selection: Selection, view: string): OpenList {
    const context = { sql: this.sql, feed: this.feed, selection, view }
    const list = selection.limit === undefined ? new WholeList(context) : new LimitedList(context, this.inPlace)
    const open = {
      list,
      selection,
      unindex: this.index.add(selection.collection, selection.filter, { list, selection }),
    }
    this.byView.set(view, open)
    return open
  }
}

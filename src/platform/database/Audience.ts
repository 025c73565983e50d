import type { Data, DatabaseError } from '@/core/database/documents'
import { tell } from './errors'
import type { ListDelivery, OnError } from './types'

export interface Listener {
  onDelivery: (delivery: ListDelivery<Data>) => void
  onError?: OnError
}

type News = Omit<ListDelivery<Data>, 'records'>

/** Those who listen to one list, each with what he was told last. */
export class Audience {
  private readonly listeners = new Map<Listener, ListDelivery<Data> | null>()

  get isEmpty(): boolean {
    return this.listeners.size === 0
  }

  add(listener: Listener): void {
    this.listeners.set(listener, null)
  }

  /** Says whether he was still listening. */
  remove(listener: Listener): boolean {
    return this.listeners.delete(listener)
  }

  /** Says whether anybody was told. */
  deliver(news: News, currentRecords: () => ListDelivery<Data>['records'], isFitForFirst: boolean): boolean {
    let hasTold = false
    for (const [listener, last] of this.listeners) {
      if (!(last ? isWorthTelling(news, last) : isFitForFirst)) continue
      const records = last && news.changes.length === 0 ? last.records : currentRecords()
      const changes = last ? news.changes : records.map((record) => ({ kind: 'added' as const, record }))
      const delivery = { ...news, records, changes }
      this.listeners.set(listener, delivery)
      tell(listener.onDelivery, delivery)
      hasTold = true
    }
    return hasTold
  }

  end(error?: DatabaseError): void {
    for (const listener of this.listeners.keys()) {
      this.listeners.delete(listener)
      if (error && listener.onError) tell(listener.onError, error)
    }
  }
}

function isWorthTelling(news: News, last: News): boolean {
  return (
    news.changes.length > 0 ||
    news.hasPendingWrites !== last.hasPendingWrites ||
    news.isComplete !== last.isComplete ||
    (last.fromCache && !news.fromCache)
  )
}

/*
 * Ties one person's open lists, own writes, storage and connection together in one tab. Listeners
 * whose queries give the same key share one list. Messages from the server go to the lists they
 * name, and a change to an own write touches the open lists of its collection. The write queue and
 * the lists are handed the session itself and reach the shared parts through it. Closing ends the
 * lists first and shuts the storage only once they and the queue have finished.
 */
import { DatabaseError } from '@/core/database/documents'
import type { Query } from '@/core/database/query'
import type { Row } from '@/core/database/wire'
import type { Listener } from './Audience'
import { Connection, type ListMessage } from './Connection'
import { newSender } from './entries'
import { listKey } from './keys'
import { LiveList } from './LiveList'
import { OtherTabs } from './OtherTabs'
import { OwnWrites } from './OwnWrites'
import { newestRow, type ConfirmedList } from './rows'
import { storageNames } from './storageNames'
import { StoredCopy } from './StoredCopy'
import type { DatabaseAccount, DatabaseOptions, LateArrival, LateRefusal, Stop } from './types'
import { WriteQueue } from './WriteQueue'

export interface SessionEvents {
  onConnectionChange(isOnline: boolean): void
  onLateRefusal(refusal: LateRefusal): void
  onLateArrival(arrival: LateArrival): void
  onSignedOutElsewhere(): void
  /** The server has gone back to an earlier state. */
  onRestore(): void
}

/** A token is also refused when it has just been replaced; the new one is then on its way. */
const newTokenPatienceMs = 3000
const tidyUpAfterMs = 30_000

/** The database as one signed-in person has it in this tab. */
export class Session {
  readonly uid: string
  readonly address: string
  readonly copy = new StoredCopy()
  readonly ownWrites: OwnWrites
  /**
   * Gets the session before the constructor body has run, so `uid`, `ownWrites`, `tabs` and
   * `connection` are still undefined while the queue is being constructed.
   */
  readonly queue = new WriteQueue(this)
  /** Transactions go past the queue, so they are a sender of their own. */
  readonly nextTransactionId = newSender()
  readonly tabs: OtherTabs
  readonly connection: Connection
  /** Storage is open, or known to be refused. Nothing is asked of the session before. */
  readonly ready: Promise<void>
  private readonly lists = new Map<string, LiveList>()
  private tokenTimer?: ReturnType<typeof setTimeout>
  private readonly tidyTimer = setTimeout(() => void this.copy.removeUnusedLists(), tidyUpAfterMs)

  constructor(
    options: DatabaseOptions,
    { uid, token, onTokenRefused }: DatabaseAccount,
    private readonly events: SessionEvents,
  ) {
    this.uid = uid
    this.address = options.address.replace(/\/$/, '')
    this.ownWrites = new OwnWrites(
      (collection, id) => this.listsOf(collection).forEach((list) => list.touch(id)),
      options.lightCopies,
    )
    // Without a storage name there are no names at all: other tabs are not heard, and neither
    // queue nor copy is opened. With `withoutCopy` only the copy stays unopened.
    const names = options.storageName ? storageNames(options.storageName, uid) : undefined
    this.tabs = new OtherTabs(names?.queue, (news) =>
      news.t === 'signedOut' ? events.onSignedOutElsewhere() : this.queue.hear(news),
    )
    this.connection = new Connection({ ...options, address: this.address }, token, {
      onOpened: () => this.lists.forEach((list) => list.listen()),
      onClosed: () => this.lists.forEach((list) => list.lostSocket()),
      onStateChange: () => this.connectionChanged(),
      onTokenRefused: () => {
        this.tokenRefused()
        onTokenRefused?.()
      },
      onListMessage: (message) => this.receive(message),
    })
    // Comes last because `openStorage` starts running at once, up to its first await, and by then
    // the fields above have to be set.
    this.ready = this.openStorage(names?.queue, options.withoutCopy ? undefined : names?.copy)
  }

  listen(query: Query, listener: Listener): Stop {
    const key = listKey(query)
    const list = this.lists.get(key) ?? new LiveList(key, query, this)
    this.lists.set(key, list)
    return list.add(listener)
  }

  openList(key: string): ConfirmedList | undefined {
    return this.lists.get(key)?.confirmed
  }

  forgetList(key: string): void {
    this.lists.delete(key)
  }

  /**
   * Leaves out unsent writes, since `Picture` lays those over this row itself.
   */
  rowInMemory(collection: string, id: string): Row | undefined {
    const inLists = this.listsOf(collection).map((list) => list.confirmed.rows.get(id))
    return newestRow([...inLists, this.ownWrites.resultOf(collection, id)?.row])
  }

  async rowOnDevice(collection: string, id: string): Promise<Row | undefined> {
    // Memory is read after this await, so a row that arrives during the search still counts.
    const stored = await this.copy.findRow(collection, id)
    return newestRow([this.rowInMemory(collection, id), stored])
  }

  onLateRefusal(refusal: LateRefusal): void {
    this.events.onLateRefusal(refusal)
  }

  onLateArrival(arrival: LateArrival): void {
    this.events.onLateArrival(arrival)
  }

  /** A server that takes no writes is as good as none: the person reads that his changes wait. */
  onHeldUpChange(): void {
    // An ended connection reports nothing more, so the last state told stays as it was.
    if (this.connection.isEnded) return
    this.events.onConnectionChange(this.connection.state === 'online' && !this.queue.isHeldUp)
  }

  /** Listeners are told the error, if there is one. */
  async close(error?: DatabaseError): Promise<void> {
    clearTimeout(this.tokenTimer)
    clearTimeout(this.tidyTimer)
    // Ending starts while the connection is still open, but is awaited further down, after
    // `ready`. That way storage is never closed while it is still being opened or while lists and
    // queue are finishing.
    const listsStored = this.endLists(error)
    this.connection.close()
    await this.ready
    await Promise.all([listsStored, this.queue.close()])
    this.copy.close()
    this.tabs.close()
  }

  private async openStorage(queueName?: string, copyName?: string): Promise<void> {
    const openCopy = async (name: string) => {
      await this.copy.open(name)
      const [results] = await Promise.all([this.copy.readResults(), this.copy.learnLists()])
      // Stored answers touch the open lists and raise `ownWrites.position`, just as fresh ones do.
      this.ownWrites.addResults(results)
    }
    await Promise.all([queueName && this.queue.open(queueName), copyName && openCopy(copyName)])
  }

  private listsOf(collection: string): LiveList[] {
    return [...this.lists.values()].filter((list) => list.collection === collection)
  }

  /** The open lists are compared with the server's; of all others the device would go on showing what was undone. */
  private forgetHistory(): void {
    this.events.onRestore()
    // Positions of the undone history must go. With an old result at 90 and a server back at 60,
    // `addResults` would drop a new answer at 70 as older than what it holds.
    this.ownWrites.forgetResults()
    void this.copy.clear()
  }

  private connectionChanged(): void {
    const isOnline = this.connection.state === 'online'
    // The queue hears of it first, because `onHeldUpChange` below reads its `isHeldUp`.
    this.queue.connectionChanged()
    if (this.connection.isEnded) return
    if (!isOnline) for (const list of this.lists.values()) void list.showWithoutServer()
    this.onHeldUpChange()
  }

  private tokenRefused(): void {
    // Each refusal starts the wait anew: after refusals at 0 and 2 seconds, the lists end at 5
    // seconds, and only if the connection is still ended then.
    clearTimeout(this.tokenTimer)
    this.tokenTimer = setTimeout(() => {
      if (this.connection.isEnded) void this.endLists(new DatabaseError('unauthenticated'))
    }, newTokenPatienceMs)
  }

  private async endLists(error?: DatabaseError): Promise<void> {
    await Promise.all([...this.lists.values()].map((list) => list.end(error)))
  }

  private receive(message: ListMessage): void {
    // Old results are forgotten before the list gets the message, so it does not compare itself
    // with them still laid over it.
    if (message.t === 'compare' && message.isOfOtherHistory) this.forgetHistory()
    for (const list of this.lists.values()) {
      if (list.q === undefined) continue
      // Other messages belong to one list, so the search stops there. A position can concern
      // several: with `lists` of 2 and 5, both are moved on.
      if (message.t !== 'position' && message.q === list.q) return list.receive(message)
      if (message.t === 'position' && message.lists.includes(list.q)) list.reachedPosition(message.position)
    }
  }
}

import { DatabaseError } from '@/core/database/documents'
import type { Query } from '@/core/database/query'
import type { Delivery, FromClient, ListMark, Row } from '@/core/database/wire'
import { Audience, type Listener } from './Audience'
import type { Connection, ListMessage } from './Connection'
import { isUnavailable, logRefusal } from './errors'
import { fetchList } from './fetchList'
import { pathKey } from './keys'
import { ListKeeper } from './ListKeeper'
import { backOffMs, oncePerFrame } from './pacing'
import { Picture, type Surroundings } from './Picture'
import type { ConfirmedList } from './rows'
import { shareTexts } from './shareTexts'
import type { StoredCopy, StoredList } from './StoredCopy'
import type { Stop } from './types'

export interface ListSurroundings extends Surroundings {
  readonly address: string
  readonly connection: Connection
  readonly copy: StoredCopy
  rowOnDevice(collection: string, id: string): Promise<Row | undefined>
  forgetList(key: string): void
}

/** A screen that is only redrawn, or left for a moment, finds its list still open. */
const lingerMs = 5000
/** By then the page has drawn it. */
const afterOpeningMs = 10_000
/** Each delivery of a growing list makes the whole screen work. */
const betweenBlocksMs = 2000

/** One query, or one document, however many listen to it. */
export class LiveList {
  readonly collection: string
  readonly confirmed: ConfirmedList = { rows: new Map(), mark: null }
  /** The number under which the server knows it, while it does. */
  q?: number
  private readonly picture: Picture
  private readonly keeper: ListKeeper
  private readonly audience = new Audience()
  private phase: 'loading' | 'open' | 'ended' = 'loading'
  private isConfirmed = false
  private failedAttempts = 0
  private fetching?: AbortController
  private retry?: ReturnType<typeof setTimeout>
  private sharing?: ReturnType<typeof setTimeout>
  private linger?: ReturnType<typeof setTimeout>
  private readonly deliverSoon = oncePerFrame(() => this.deliver())

  constructor(
    private readonly key: string,
    private readonly query: Query,
    private readonly surroundings: ListSurroundings,
  ) {
    this.collection = pathKey(query.collection)
    this.picture = new Picture(query, this.confirmed, surroundings)
    this.keeper = new ListKeeper(key, query, this.confirmed, surroundings.copy)
    void this.load()
  }

  add(listener: Listener): Stop {
    clearTimeout(this.linger)
    this.audience.add(listener)
    this.deliverSoon()
    return () => {
      if (!this.audience.remove(listener) || !this.audience.isEmpty || this.phase === 'ended') return
      this.linger = setTimeout(() => void this.end(), lingerMs)
    }
  }

  /** An own write to this document was made, answered or refused. */
  touch(id: string): void {
    if (this.picture.touch(id)) this.deliverSoon()
  }

  /** Asks the server, with a copy only for what has changed. */
  listen(how: 'resume' | 'compare' = 'resume'): void {
    const { connection } = this.surroundings
    if (this.phase !== 'open' || !connection.isOpen) return
    this.stopAsking()
    this.q = connection.nextNumber()
    connection.send({ t: 'listen', q: this.q, query: this.query, ...this.whatIsHeld(how) })
  }

  lostSocket(): void {
    this.q = undefined
    this.isConfirmed = false
    this.stopAsking()
  }

  /** Shows what little the device knows of a list that it has no copy of. */
  async showWithoutServer(): Promise<void> {
    const { id } = this.query
    if (this.phase !== 'open' || this.confirmed.mark) return
    const row = id === undefined ? undefined : await this.surroundings.rowOnDevice(this.collection, id)
    if (row?.[2] && !this.confirmed.mark) this.take([row])
    this.deliverSoon()
  }

  receive(message: Exclude<ListMessage, { t: 'position' }>): void {
    if (message.t === 'changes') return this.takeDelivery(message)
    if (message.t === 'top') return this.showTop(message.rows)
    this.q = undefined
    if (message.t === 'compare') this.listen('compare')
    else if (message.t === 'fetch') void this.fetchAll()
    else this.failed(new DatabaseError(message.code))
  }

  reachedPosition(position: number): void {
    if (!this.confirmed.mark) return
    this.confirmed.mark = { view: this.confirmed.mark.view, position }
    this.keeper.noteChanges([])
    if (this.picture.touchResults()) this.deliverSoon()
  }

  /** Settles when the copy is stored. */
  end(error?: DatabaseError): Promise<void> {
    this.phase = 'ended'
    clearTimeout(this.linger)
    clearTimeout(this.sharing)
    this.stopAsking()
    this.surroundings.forgetList(this.key)
    this.audience.end(error)
    return this.keeper.flush()
  }

  private async load(): Promise<void> {
    const stored = await this.readCopy()
    if (this.phase === 'ended') return
    this.phase = 'open'
    // A read that broke off, or began anew, must not leave its first rows behind.
    this.take(this.rowsOutside(stored?.rows.keys() ?? []))
    this.take(stored?.rows.values() ?? [])
    this.confirmed.mark = stored?.head.mark ?? null
    this.picture.touchResults()
    this.listen()
    if (this.surroundings.connection.state === 'offline' && !stored) void this.showWithoutServer()
    else this.deliverSoon()
  }

  private async readCopy(): Promise<StoredList | undefined> {
    const { connection, copy } = this.surroundings
    // The answer of the storage would have to wait for a busy page, while the server could be reading already.
    if (connection.state === 'online' && !copy.isKnownToHold(this.key)) return undefined
    return this.keeper.read((rows) => this.showTop(rows))
  }

  private showTop(rows: Row[]): void {
    this.take(rows)
    this.deliverSoon()
  }

  private whatIsHeld(how: 'resume' | 'compare'): Pick<Extract<FromClient, { t: 'listen' }>, 'resume' | 'held'> {
    const { rows, mark } = this.confirmed
    if (!mark) return {}
    if (how === 'resume' && this.query.limit === undefined && this.query.id === undefined) return { resume: mark }
    const versions = [...rows.values()].filter((row) => row[2]).map(([id, version]): [string, number] => [id, version])
    return { held: { view: mark.view, versions } }
  }

  private stopAsking(): void {
    clearTimeout(this.retry)
    this.fetching?.abort()
    if (this.q !== undefined) this.surroundings.connection.send({ t: 'stop', q: this.q })
    this.q = undefined
  }

  private takeDelivery({ rows, members, view, position }: Delivery): void {
    // Without a mark nothing was said to be held, so this delivery is the whole list.
    const all = members ?? (this.confirmed.mark ? undefined : rows.map(([id]) => id))
    const changed = all ? [...this.rowsOutside(all), ...rows] : rows
    this.take(changed)
    this.confirm({ view, position }, changed)
  }

  private async fetchAll(): Promise<void> {
    const { address, connection } = this.surroundings
    const { signal } = (this.fetching = new AbortController())
    const ids: string[] = []
    let shownAt = Date.now()
    try {
      const mark = await fetchList({ address, token: connection.token, query: this.query, signal }, (rows) => {
        for (const [id] of rows) ids.push(id)
        this.take(rows)
        if (Date.now() - shownAt < betweenBlocksMs) return
        shownAt = Date.now()
        this.deliverSoon()
      })
      signal.throwIfAborted()
      this.take(this.rowsOutside(ids))
      this.confirm(mark, [])
      this.fetching = undefined
      this.listen()
    } catch (error) {
      if (!signal.aborted) this.failed(error instanceof DatabaseError ? error : new DatabaseError('unavailable'))
    }
  }

  private take(rows: Iterable<Row>): void {
    for (const row of rows) {
      this.confirmed.rows.set(row[0], row)
      this.picture.touch(row[0])
    }
  }

  /** Those that are held but not among these ids, as rows that have left. */
  private rowsOutside(ids: Iterable<string>): Row[] {
    const members = new Set(ids)
    const outside = [...this.confirmed.rows.values()].filter(([id, , data]) => data && !members.has(id))
    return outside.map(([id, version, , contains]) => [id, version, null, contains])
  }

  private confirm(mark: ListMark, changed: readonly Row[]): void {
    this.confirmed.mark = mark
    this.isConfirmed = true
    this.failedAttempts = 0
    this.keeper.noteChanges(changed.map(([id]) => id))
    this.picture.touchResults()
    this.deliverSoon()
  }

  private failed(error: DatabaseError): void {
    if (isUnavailable(error)) {
      this.isConfirmed = false
      this.retry = setTimeout(() => this.listen(), backOffMs(this.failedAttempts++, 250, 10_000))
      return
    }
    logRefusal('listen', this.query.collection, error)
    void this.keeper.remove()
    void this.end(error)
  }

  private deliver(): boolean {
    const news = {
      changes: this.picture.update(),
      fromCache: !this.isConfirmed,
      hasPendingWrites: this.picture.hasPendingWrites,
      isComplete: this.confirmed.mark !== null,
    }
    if (this.isConfirmed) this.sharing ??= setTimeout(() => void shareTexts(this.picture.held()), afterOpeningMs)
    return this.audience.deliver(news, () => this.picture.records(), this.isFitForFirstDelivery())
  }

  private isFitForFirstDelivery(): boolean {
    if (this.isConfirmed) return true
    // Only the server can say that a document is missing.
    if (this.query.id !== undefined) {
      return this.phase === 'open' && (!this.picture.isEmpty || this.picture.hasPendingWrites)
    }
    // Own writes alone would pass for the whole list, so they wait for it unless it cannot come.
    const { state, isEnded } = this.surroundings.connection
    const isCutOff = this.phase === 'open' && state === 'offline' && !isEnded
    return this.confirmed.mark !== null || this.confirmed.rows.size > 0 || isCutOff
  }
}

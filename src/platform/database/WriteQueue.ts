import { DatabaseError } from '@/core/database/documents'
import type { Write } from '@/core/database/query'
import { errorCode } from '@/core/texts/userError'
import type { Answer, Entry } from '@/core/database/wire'
import type { Connection } from './Connection'
import { firstMessageOf, newSender } from './entries'
import { logRefusal } from './errors'
import { placeOf } from './keys'
import type { OtherTabs, Outcome, TabNews } from './OtherTabs'
import { resultsOf, type OwnWrites } from './OwnWrites'
import { backOffMs } from './pacing'
import type { StoredCopy } from './StoredCopy'
import { StoredQueue } from './StoredQueue'
import type { LateArrival, LateRefusal } from './types'

export interface QueueSurroundings {
  readonly connection: Connection
  readonly copy: StoredCopy
  readonly ownWrites: OwnWrites
  readonly tabs: OtherTabs
  onLateRefusal(refusal: LateRefusal): void
  onLateArrival(arrival: LateArrival): void
  onHeldUpChange(): void
}

interface Waiting {
  entry: Entry
  place: 'on its way to storage' | 'stored' | 'in this tab only'
  /** Its caller, here or in another tab, still waits for the answer and will hear of a refusal himself. */
  isAwaited: boolean
  caller?: { resolve(): void; reject(error: Error): void }
}

/** The tab that writes sends at once; the others look a little later, in case it could not. */
const otherTabsTurnMs = 1500

/** Writes on their way to the server: shown at once, stored on the device, sent in order by one tab at a time. */
export class WriteQueue {
  /** The server is there, but could not take what waits here. */
  isHeldUp = false
  private readonly stored = new StoredQueue()
  /** The unsent entries of all tabs. */
  private readonly waiting = new Map<string, Waiting>()
  private readonly answered = new Set<string>()
  private readonly nextId = newSender()
  private watchers: { entryIds: string[]; resolve(areSent: boolean): void }[] = []
  private storing = Promise.resolve()
  private isSending = false
  private isSendingWanted = false
  private failedAttempts = 0
  private timer?: ReturnType<typeof setTimeout>

  constructor(private readonly surroundings: QueueSurroundings) {}

  /** Takes over what earlier pages have left. */
  async open(name: string): Promise<void> {
    await this.stored.open(name)
    for (const entry of await this.stored.all()) this.enter({ entry, place: 'stored', isAwaited: false })
    void this.send()
  }

  /** Settles with the server's answer or, without a connection, as soon as the write is safe on the device. */
  add(writes: Write[]): Promise<void> {
    const { ownWrites } = this.surroundings
    const builtOn = new Set(writes.flatMap(({ path }) => ownWrites.unsentOf(...placeOf(path)).at(-1)?.entryId ?? []))
    const entry: Entry = {
      id: this.nextId(),
      writes,
      madeAt: Date.now(),
      ...(builtOn.size > 0 && { after: [...builtOn] }),
    }
    return new Promise((resolve, reject) => {
      this.enter({ entry, place: 'on its way to storage', isAwaited: true, caller: { resolve, reject } })
      this.storing = this.storing.then(() => this.storeNewEntries())
    })
  }

  get length(): number {
    return this.waiting.size
  }

  /** Waits for the answers to what lies in the queue now. False when they cannot be had at present. */
  sent(): Promise<boolean> {
    if (this.waiting.size === 0) return Promise.resolve(true)
    if (this.surroundings.connection.state === 'offline') return Promise.resolve(false)
    void this.send()
    return new Promise((resolve) => this.watchers.push({ entryIds: [...this.waiting.keys()], resolve }))
  }

  connectionChanged(): void {
    if (this.surroundings.connection.state === 'offline') this.stopWaitingForServer()
    else void this.send()
  }

  hear(news: TabNews): void {
    if (news.t === 'answered') this.settle(news.outcomes)
    if (news.t === 'queued') {
      for (const entry of news.entries) this.enter({ entry, place: 'stored', isAwaited: true })
      this.sendAfter(otherTabsTurnMs)
    }
    if (news.t === 'countedAsDone') {
      for (const waiting of news.entryIds.map((id) => this.waiting.get(id))) if (waiting) this.countAsDone(waiting)
    }
  }

  /** Also for the outcome of a transaction, which never lay in the queue. */
  async share(outcomes: Outcome[]): Promise<void> {
    this.settle(outcomes)
    this.surroundings.tabs.tell({ t: 'answered', outcomes })
    await this.surroundings.copy.addResults(outcomes.flatMap(({ results }) => results))
  }

  /** After the connection has ended. What is stored waits for the same person's next sign-in. */
  async close(): Promise<void> {
    await this.storing
    clearTimeout(this.timer)
    this.stopWaitingForServer()
    for (const { caller } of this.waiting.values()) caller?.reject(new DatabaseError('unauthenticated'))
    this.waiting.clear()
    this.stored.close()
  }

  private enter(waiting: Waiting): void {
    const { entry } = waiting
    if (this.answered.has(entry.id) || this.waiting.has(entry.id)) return
    this.waiting.set(entry.id, waiting)
    this.surroundings.ownWrites.addUnsent(entry)
    if (!waiting.isAwaited) this.surroundings.ownWrites.addToCopies(entry)
  }

  private countAsDone(waiting: Waiting): void {
    if (!waiting.isAwaited) return
    waiting.isAwaited = false
    this.surroundings.ownWrites.addToCopies(waiting.entry)
  }

  private async storeNewEntries(): Promise<void> {
    const all = [...this.waiting.values()]
    const fresh = all.filter(({ place }) => place === 'on its way to storage')
    if (fresh.length === 0) return
    const entries = fresh.map(({ entry }) => entry)
    // Once one could not be stored, the later ones stay beside it: another tab would send them first.
    const isStored = all.every(({ place }) => place !== 'in this tab only') && (await this.store(entries))
    for (const waiting of fresh) waiting.place = isStored ? 'stored' : 'in this tab only'
    if (isStored) this.surroundings.tabs.tell({ t: 'queued', entries })
    this.connectionChanged()
  }

  private async store(entries: Entry[]): Promise<boolean> {
    if (!this.stored.isOpen) return false
    if (await this.stored.add(entries)) return true
    await this.surroundings.copy.giveUpRoom()
    return this.stored.add(entries)
  }

  private stopWaitingForServer(): void {
    const entryIds: string[] = []
    for (const waiting of this.waiting.values()) {
      if (!waiting.caller || waiting.place !== 'stored') continue
      waiting.caller.resolve()
      waiting.caller = undefined
      this.countAsDone(waiting)
      entryIds.push(waiting.entry.id)
    }
    if (entryIds.length > 0) this.surroundings.tabs.tell({ t: 'countedAsDone', entryIds })
    for (const { resolve } of this.watchers.splice(0)) resolve(false)
  }

  private sendAfter(ms: number): void {
    clearTimeout(this.timer)
    if (!this.surroundings.connection.isEnded) this.timer = setTimeout(() => void this.send(), ms)
  }

  private get canSend(): boolean {
    return this.surroundings.connection.state === 'online' && this.waiting.size > 0
  }

  private async send(): Promise<void> {
    this.isSendingWanted = true
    if (this.isSending) return
    this.isSending = true
    try {
      while (this.isSendingWanted && this.canSend) {
        this.isSendingWanted = false
        await this.surroundings.tabs.inTurn(() => this.sendNextMessage())
      }
      this.failedAttempts = 0
      this.setHeldUp(false)
    } catch {
      this.stopWaitingForServer()
      this.setHeldUp(this.canSend)
      this.sendAfter(backOffMs(this.failedAttempts++, 250, 10_000))
    } finally {
      this.isSending = false
    }
  }

  private setHeldUp(isHeldUp: boolean): void {
    if (isHeldUp === this.isHeldUp) return
    this.isHeldUp = isHeldUp
    this.surroundings.onHeldUpChange()
  }

  private async sendNextMessage(): Promise<void> {
    const entries = this.canSend ? firstMessageOf(await this.unsentInOrder()) : []
    if (entries.length === 0) return
    const answers = await this.answersTo(entries)
    await this.share(answers.map((answer, n) => outcomeOf(entries[n], answer)))
    await this.stored.remove(answers.map(({ id }) => id))
    this.isSendingWanted = true
  }

  /** The order is that of the storage, which all tabs share. */
  private async unsentInOrder(): Promise<Entry[]> {
    const known = [...this.waiting.values()].filter(({ place }) => place !== 'on its way to storage')
    const stored = await this.stored.all()
    for (const entry of stored) this.enter({ entry, place: 'stored', isAwaited: true })
    const storedIds = new Set(stored.map(({ id }) => id))
    // These could not be stored, or their answer went to another tab before this one was listening.
    const others = known.map(({ entry }) => entry).filter(({ id }) => !storedIds.has(id))
    return [...stored, ...others].filter(({ id }) => !this.answered.has(id))
  }

  /** An entry that makes the server turn down the whole message is singled out, or it would block the queue for good. */
  private async answersTo(entries: Entry[]): Promise<Answer[]> {
    try {
      return (await this.surroundings.connection.call({ t: 'write', entries, sentAt: Date.now() })).answers
    } catch (error) {
      if (errorCode(error) !== 'invalid-argument') throw error
      return entries.length > 1 ? this.answersTo([entries[0]]) : [{ id: entries[0].id, code: 'invalid-argument' }]
    }
  }

  private settle(outcomes: Outcome[]): void {
    const { ownWrites } = this.surroundings
    for (const { entryId, refusal, results } of outcomes) {
      this.answered.add(entryId)
      ownWrites.addResults(results)
      const waiting = this.waiting.get(entryId)
      if (!waiting) continue
      this.waiting.delete(entryId)
      ownWrites.removeUnsent(waiting.entry)
      if (!waiting.isAwaited) ownWrites.settleInCopies(waiting.entry, results)
      if (refusal) this.reportRefusal(waiting, new DatabaseError(refusal))
      else if (waiting.isAwaited) waiting.caller?.resolve()
      else
        this.surroundings.onLateArrival({
          writes: waiting.entry.writes,
          documents: results.map(({ path, row }) => ({ path, record: row[2] })),
        })
    }
    const isServed = ({ entryIds }: { entryIds: string[] }) => !entryIds.some((id) => this.waiting.has(id))
    for (const { resolve } of this.watchers.filter(isServed)) resolve(true)
    this.watchers = this.watchers.filter((watcher) => !isServed(watcher))
  }

  private reportRefusal({ entry, caller, isAwaited }: Waiting, error: DatabaseError): void {
    const paths = entry.writes.map(({ path }) => path)
    logRefusal('write', paths[0], error)
    caller?.reject(error)
    if (!isAwaited) this.surroundings.onLateRefusal({ error, paths, writes: entry.writes })
  }
}

export function outcomeOf(entry: Entry, answer: Answer): Outcome {
  return { entryId: entry.id, refusal: 'code' in answer ? answer.code : undefined, results: resultsOf(entry, answer) }
}

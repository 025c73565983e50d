import { letOthersIn } from '../letOthersIn'
import { selectDocuments } from '../reading/selectionSql'
import type { StoredDocument } from '../storage/StoredDocument'
import type { Frame } from './Frame'
import { deliveryFrame, newsOf, type ListContext, type Listener, type SharedList, type Start } from './SharedList'
import { heldVersions } from './views'

type Versions = Map<string, number>

interface Reading {
  number: number
  position: number
  documents: StoredDocument[]
  versions: Versions
  /** By what a listener held before: all who were in step share one. */
  frames: WeakMap<Versions, Frame>
}

interface Member {
  holds: Versions
  /** The first reading that began after he came; null once he has been answered. */
  waitsFor: number | null
}

/** A list with a limit. No single change says what it lets in or pushes out, so it is read again when one touches it. */
export class LimitedList implements SharedList {
  private readonly members = new Map<Listener, Member>()
  private latest: Reading | null = null
  private begun = 0
  private isStale = false
  private isReading = false

  constructor(
    private readonly context: ListContext,
    /** Waits for one of the places that all these lists share. */
    private readonly inPlace: (run: () => Promise<void>) => Promise<void>,
  ) {}

  get size(): number {
    return this.members.size
  }

  async add(listener: Listener, { held, resume }: Start): Promise<void> {
    if (resume && !held) return queueMicrotask(() => listener.end({ t: 'compare' }))
    this.members.set(listener, { holds: heldVersions(held, this.context.view), waitsFor: this.begun + 1 })
    await this.take()
  }

  remove(listener: Listener): void {
    this.members.delete(listener)
    this.dropDelivered()
  }

  async take(): Promise<void> {
    this.isStale = true
    if (!this.isReading) await this.readWhileStale()
  }

  flush(listener: Listener): void {
    this.deliver(listener)
    this.dropDelivered()
  }

  private deliver(listener: Listener): void {
    const member = this.members.get(listener)
    const { latest } = this
    if (!member || !latest || listener.isPaused() || latest.number < (member.waitsFor ?? 0)) return

    const { holds, waitsFor } = member
    const changed = latest.documents.filter(({ id, version }) => holds.get(id) !== version)
    member.holds = latest.versions
    member.waitsFor = null
    if (waitsFor === null && changed.length === 0 && holds.size === latest.versions.size) return

    const frame =
      latest.frames.get(holds) ??
      deliveryFrame(this.context, latest.position, changed.map(newsOf), [...latest.versions.keys()])
    latest.frames.set(holds, frame)
    listener.send(frame)
  }

  /** Hundreds of open lists of long documents would fill the memory. To say what is new, their versions will do. */
  private dropDelivered(): void {
    const { latest } = this
    if (!latest || latest.documents.length === 0) return
    for (const { holds } of this.members.values()) if (holds !== latest.versions) return
    this.latest = { ...latest, documents: [], frames: new WeakMap() }
  }

  isUpToDate(listener: Listener): boolean {
    return !this.isReading && this.members.get(listener)?.holds === this.latest?.versions
  }

  private async readWhileStale(): Promise<void> {
    this.isReading = true
    while (this.isStale && this.members.size > 0) await this.inPlace(() => this.readAndTell())
    this.isReading = false
  }

  private async readAndTell(): Promise<void> {
    this.isStale = false
    try {
      this.latest = await this.read()
      const bytes = this.latest.documents.reduce((sum, { data }) => sum + data.length, 0)
      for (const listener of this.members.keys()) this.deliver(listener)
      this.dropDelivered()
      await letOthersIn(bytes)
    } catch (error) {
      for (const listener of this.members.keys()) listener.fail(error)
    }
  }

  private async read(): Promise<Reading> {
    const { sql, selection, feed } = this.context
    const number = ++this.begun
    const { position } = feed
    const documents = await selectDocuments(sql, selection)
    const versions = new Map(documents.map(({ id, version }) => [id, version]))
    return { number, position, documents, versions, frames: new WeakMap() }
  }
}

import { compareRanks, rankOf, type Query } from '@/core/database/query'
import type { Row } from '@/core/database/wire'
import type { ConfirmedList } from './rows'
import type { StoredCopy, StoredList } from './StoredCopy'

const mostSingleRows = 200
const afterChangeMs = 500
/** Long enough for the tab that keeps the list to have stored the same change. */
const afterChangeInOtherTabMs = 5000
const afterPositionMs = 60_000

/**
 * Keeps the stored copy of one open list up to date. The copy is always exactly what one tab knew: a tab adds changes
 * only to what it has read or written itself, and writes the list anew when no other tab keeps it any more.
 */
export class ListKeeper {
  private stamp?: string
  private isKeptElsewhere = false
  private readonly changed = new Set<string>()
  private changedSince = Infinity
  private timer?: ReturnType<typeof setTimeout>
  private keeping = Promise.resolve()

  constructor(
    private readonly key: string,
    private readonly query: Query,
    private readonly confirmed: ConfirmedList,
    private readonly copy: StoredCopy,
  ) {}

  async read(onFirstRows: (rows: Row[]) => void): Promise<StoredList | undefined> {
    const stored = await this.copy.readList(this.key, onFirstRows)
    this.stamp = stored?.head.stamp
    return stored
  }

  /** After each delivery, with the ids it changed. */
  noteChanges(ids: readonly string[]): void {
    if (!this.copy.takesLists) return
    for (const id of ids) this.changed.add(id)
    const isNews = ids.length > 0 || (!this.stamp && !this.isKeptElsewhere)
    if (isNews && this.changedSince === Infinity) {
      this.changedSince = Date.now()
      this.keepAfter(this.isKeptElsewhere ? afterChangeInOtherTabMs : afterChangeMs)
    } else if (!this.timer && !this.isKeptElsewhere) this.keepAfter(afterPositionMs)
  }

  /** Stores what is still to be stored. */
  flush(): Promise<void> {
    if (!this.timer) return this.keeping
    this.cancel()
    this.keeping = this.keeping.then(() => this.keep())
    return this.keeping
  }

  async remove(): Promise<void> {
    this.cancel()
    await this.keeping
    await this.copy.removeList(this.key)
  }

  private cancel(): void {
    clearTimeout(this.timer)
    this.timer = undefined
  }

  private keepAfter(ms: number): void {
    this.cancel()
    this.timer = setTimeout(() => void this.flush(), ms)
  }

  private async keep(): Promise<void> {
    const { changedSince } = this
    this.changedSince = Infinity
    if (this.stamp && this.changed.size > mostSingleRows) return this.writeAnew()
    const singleRows = await this.addChanges()
    if (singleRows !== undefined) return singleRows > mostSingleRows ? this.writeAnew() : undefined

    const head = await this.copy.readHead(this.key)
    this.isKeptElsewhere = head !== undefined && (changedSince === Infinity || head.keptAt >= changedSince)
    if (!this.isKeptElsewhere) await this.writeAnew()
  }

  /** Gives the number of rows beside the blocks; undefined when the stored list is not this tab's. */
  private async addChanges(): Promise<number | undefined> {
    const { rows, mark } = this.confirmed
    const changed = [...this.changed].flatMap((id) => (rows.has(id) ? [rows.get(id)!] : []))
    this.changed.clear()
    const added = this.stamp && mark ? await this.copy.addChanges(this.key, this.stamp, mark, changed) : undefined
    this.stamp = added?.stamp
    return added?.singleRows
  }

  private async writeAnew(): Promise<void> {
    const { rows, mark } = this.confirmed
    if (!mark) return
    this.changed.clear()
    const ranked = [...rows.values()].flatMap((row) =>
      row[2] ? { row, rank: rankOf(this.query, row[2], row[0]) } : [],
    )
    const inOrder = ranked.sort((a, b) => compareRanks(this.query, a.rank, b.rank)).map(({ row }) => row)
    this.stamp = await this.copy.writeList(this.key, mark, inOrder)
  }
}

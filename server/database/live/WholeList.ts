import { topSize } from '@/core/database/wire'
import { copyFor, rowText } from '../reading/copies'
import { measureDocuments, selectDocuments } from '../reading/selectionSql'
import { keysPass } from '../storage/StoredDocument'
import { firstDelivery } from './firstDelivery'
import { Frame } from './Frame'
import { deliveryFrame, type ListContext, type Listener, type News, type SharedList, type Start } from './SharedList'

/** Longer ones would come no sooner than the whole list. */
const mostTopBytes = 8 * 2 ** 20

interface Member {
  isReading: boolean
  /** What has gathered during his first read or a pause; null while he gets everything at once. */
  gathered: Map<string, News> | null
}

/** A list without a limit, or a single document: every change can be judged by itself. */
export class WholeList implements SharedList {
  private readonly members = new Map<Listener, Member>()

  constructor(private readonly context: ListContext) {}

  get size(): number {
    return this.members.size
  }

  add(listener: Listener, start: Start): Promise<void> {
    const member = { isReading: true, gathered: new Map<string, News>() }
    this.members.set(listener, member)
    return this.readFor(listener, member, start).catch(listener.fail)
  }

  remove(listener: Listener): void {
    this.members.delete(listener)
  }

  take(news: News[]): void {
    const shared = {}
    for (const [listener, member] of this.members) {
      if (listener.isPaused()) member.gathered ??= new Map()
      if (member.gathered) for (const item of news) member.gathered.set(item.id, item)
      else this.deliver(listener, news, shared)
    }
  }

  flush(listener: Listener): void {
    const member = this.members.get(listener)
    if (!member?.gathered || member.isReading || listener.isPaused()) return
    const news = [...member.gathered.values()]
    member.gathered = null
    this.deliver(listener, news, {})
  }

  isUpToDate(listener: Listener): boolean {
    return this.members.get(listener)?.gathered === null
  }

  private async readFor(listener: Listener, member: Member, start: Start): Promise<void> {
    const first = await firstDelivery(this.context, start)
    if (!Array.isArray(first)) {
      if (first.t === 'fetch') await this.sendTop(listener)
      return listener.end(first)
    }
    // Once the feed has handed on all that the read has seen, nothing older can follow the first delivery.
    await this.context.feed.catchUp()
    member.gathered = new Map([...first.map((item) => [item.id, item] as const), ...(member.gathered ?? [])])
    member.isReading = false
    this.flush(listener)
  }

  /** Whoever has left or is paused by now goes without: the download brings these rows too. */
  private async sendTop(listener: Listener): Promise<void> {
    const { sql, feed, selection } = this.context
    if ((await measureDocuments(sql, selection, topSize)).bytes > mostTopBytes) return
    const top = await selectDocuments(sql, { ...selection, limit: topSize })
    const rows = top.map((document) => rowText(copyFor(selection.trim, document)))
    const frame = new Frame('top', `"rows":[${rows.join(',')}]`)
    // The feed may yet tell of a right that he had lost before the read.
    await Promise.all([frame.packAhead(), feed.catchUp()])
    if (this.members.has(listener) && !listener.isPaused()) listener.send(frame)
  }

  private deliver(listener: Listener, news: News[], shared: { frame?: Frame }): void {
    const { selection, feed } = this.context
    if (
      !shared.frame &&
      news.some(({ id, document }) => document && !keysPass(selection.required, id, document.keys))
    ) {
      return listener.end({ t: 'refused', code: 'permission-denied' })
    }
    try {
      listener.send((shared.frame ??= deliveryFrame(this.context, feed.position, news)))
    } catch (error) {
      listener.fail(error)
    }
  }
}

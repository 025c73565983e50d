import { DatabaseError } from '@/core/database/documents'
import type { Query } from '@/core/database/query'
import { limits, type FromServer } from '@/core/database/wire'
import type { Rights } from '../contract'
import type { Frame } from '../live/Frame'
import type { LiveLists, Subscription } from '../live/LiveLists'
import type { Ending, Listener } from '../live/SharedList'
import type { Engine } from '../openDocumentStore'
import { errorCodeFor } from './errorCodeFor'
import { checkedQuery, type ListenMessage } from './messages'

export interface Line {
  /** Null while they are being worked out. */
  readonly rights: Rights | null
  send(message: FromServer): void
  sendFrame(frame: Frame, number: number): void
}

interface Listening {
  message: ListenMessage
  /** Missing while it waits for rights, or is held back by them. */
  open?: { query: Query; subscription: Subscription }
}

/** The live queries of one connection. */
export class Listenings {
  private readonly byNumber = new Map<number, Listening>()

  constructor(
    private readonly engine: Engine,
    private readonly lists: LiveLists,
    private readonly line: Line,
  ) {}

  get size(): number {
    return this.byNumber.size
  }

  /** Settles when the server has read what this asks for, or knows that it has to wait. */
  async start(message: ListenMessage): Promise<void> {
    this.stop(message.q)
    const listening: Listening = { message }
    this.byNumber.set(message.q, listening)
    if (this.byNumber.size > limits.listsOnConnection) this.fail(listening, new DatabaseError('resource-exhausted'))
    else if (this.line.rights) this.review(listening, this.line.rights)
    await listening.open?.subscription.opened
  }

  stop(q: number): void {
    this.byNumber.get(q)?.open?.subscription.stop()
    this.byNumber.delete(q)
  }

  stopAll(): void {
    for (const q of this.byNumber.keys()) this.stop(q)
  }

  /** Under new rights a list goes on where it was paused if its view is the same; otherwise it is asked for anew. */
  reviewAll(rights: Rights): void {
    for (const listening of this.byNumber.values()) this.review(listening, rights)
  }

  upToDate(): number[] {
    return [...this.byNumber].filter(([, { open }]) => open?.subscription.isUpToDate()).map(([q]) => q)
  }

  private review(listening: Listening, rights: Rights): void {
    const { message, open } = listening
    try {
      const query = open?.query ?? checkedQuery(message.query)
      if (rights.isHeld(query.collection)) return open && this.end(listening, { t: 'compare' })

      const selection = this.engine.reads.liveSelection(rights, query)
      const view = this.engine.viewOf(selection)
      if (open?.subscription.view === view) return open.subscription.flush()
      if (open) return this.end(listening, { t: 'compare' })

      listening.open = { query, subscription: this.lists.subscribe(selection, view, this.listener(listening), message) }
      // The versions held can be many, and are needed no more.
      listening.message = { ...message, held: undefined }
    } catch (error) {
      this.fail(listening, error)
    }
  }

  private listener(listening: Listening): Listener {
    return {
      isPaused: () => !this.line.rights,
      send: (frame) => this.line.sendFrame(frame, listening.message.q),
      end: (ending) => this.end(listening, ending),
      fail: (error) => this.fail(listening, error),
    }
  }

  private fail(listening: Listening, error: unknown): void {
    this.end(listening, { t: 'refused', code: errorCodeFor(error, this.engine.report, 'in a live query') })
  }

  private end(listening: Listening, ending: Ending): void {
    const { q } = listening.message
    if (this.byNumber.get(q) !== listening) return
    this.stop(q)
    this.line.send({ ...ending, q })
  }
}

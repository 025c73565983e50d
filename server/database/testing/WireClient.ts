/*
 * A bare client that talks to the server over a WebSocket and keeps what arrives for tests to look
 * at. Listens and calls draw their numbers from one counter, and each incoming message finds its
 * picture or its waiting promise by that number. Deliveries are merged into the picture, whose
 * mark or versions can then start a later listen, even on another client. Nothing is retried, so a
 * promise still waiting when the socket closes stays unsettled.
 */
import { once } from 'node:events'
import { inflateSync } from 'node:zlib'
import { WebSocket } from 'ws'
import type { Data, Writer } from '@/core/database/documents'
import { randomBase36 } from '@/core/database/ids'
import { collectWrites, type Query } from '@/core/database/query'
import {
  numberField,
  socketPath,
  type Answer,
  type Delivery,
  type Entry,
  type FromClient,
  type FromServer,
  type Held,
  type ListMark,
  type Row,
} from '@/core/database/wire'

type Call = Extract<FromClient, { n: number }>
/**
 * The conditional type applies `Omit` to each member of the union in turn; on the whole union it
 * would keep only the fields they share.
 */
type WithoutNumber<T> = T extends unknown ? Omit<T, 'n'> : never

/** What one `listen` has brought. */
export class Picture {
  readonly deliveries: Delivery[] = []
  /** `fetch`, `compare`, `other history` or the code of the refusal. */
  ending?: string
  mark?: ListMark
  top?: Row[]
  onDelivery?: (delivery: Delivery) => void

  constructor(readonly rows = new Map<string, { version: number; data: Data }>()) {}

  get ids(): string[] {
    return [...this.rows.keys()].toSorted()
  }

  /**
   * Before the first delivery the view is an empty string.
   */
  get held(): Held {
    return { view: this.mark?.view ?? '', versions: [...this.rows].map(([id, { version }]) => [id, version]) }
  }

  /**
   * A row without data removes its document. If `members` is there, it is the full list, and the
   * rest goes too: with a, b and c held, a delivery of d with members a and d leaves a and d. The
   * callback runs last, when rows and mark are up to date.
   */
  take(delivery: Delivery): void {
    for (const [id, version, data] of delivery.rows) {
      if (data) this.rows.set(id, { version, data })
      else this.rows.delete(id)
    }
    if (delivery.members) for (const id of this.ids) if (!delivery.members.includes(id)) this.rows.delete(id)
    this.mark = { view: delivery.view, position: delivery.position }
    this.deliveries.push(delivery)
    this.onDelivery?.(delivery)
  }
}

/** Speaks the protocol and no more: it neither reconnects nor asks again. For tests and measurements. */
export class WireClient {
  readonly closed: Promise<number>
  private readonly sender = randomBase36(8)
  private readonly pictures = new Map<number, Picture>()
  private readonly awaited = new Map<number, (message: FromServer) => void>()
  private count = 0

  private constructor(readonly socket: WebSocket) {
    this.closed = new Promise((resolve) => socket.on('close', resolve))
    socket.on('message', (data: Buffer, isBinary) => this.receive(decode(data, isBinary)))
  }

  static async connect(url: string, token: string): Promise<WireClient> {
    // Turns http into ws and likewise https into wss, as only the leading letters are replaced.
    const client = new WireClient(new WebSocket(url.replace(/^http/, 'ws') + socketPath))
    await once(client.socket, 'open')
    client.send({ t: 'hello', token })
    return client
  }

  /** Going on from an earlier picture, by its position or by its versions. */
  listen(query: Query, from?: { picture: Picture; by: 'resume' | 'held' }): Picture {
    // A copy, so that the earlier picture stays as it was and can serve as a start again.
    const picture = new Picture(new Map(from?.picture.rows))
    this.pictures.set(++this.count, picture)
    // An earlier picture without a mark gives an undefined `resume`, which JSON leaves out, so the
    // listen starts afresh.
    const start = from && (from.by === 'held' ? { held: from.picture.held } : { resume: from.picture.mark })
    this.send({ t: 'listen', q: this.count, query, ...start })
    return picture
  }

  /** Settles with the first delivery, or with the end. */
  async open(...asked: Parameters<WireClient['listen']>): Promise<Picture> {
    const picture = this.listen(...asked)
    // `listen` has just run without a pause, so the counter still holds its number. No message can
    // be handled before the resolver is in place.
    await new Promise((resolve) => this.awaited.set(this.count, resolve))
    return picture
  }

  call(call: WithoutNumber<Call>): Promise<FromServer> {
    this.send({ ...call, n: ++this.count })
    return new Promise((resolve) => this.awaited.set(this.count, resolve))
  }

  /**
   * `more` comes last and may replace the id, so a test can send the same write again under its
   * first id.
   */
  entry(write: (batch: Writer) => void, more?: Partial<Entry>): Entry {
    const batch = collectWrites()
    write(batch)
    return { id: `${this.sender}:${++this.count}`, writes: batch.writes, ...more }
  }

  async write(...entries: Entry[]): Promise<Answer[]> {
    const reply = await this.call({ t: 'write', entries })
    if (reply.t !== 'answers') throw new Error(JSON.stringify(reply))
    return reply.answers
  }

  close(): void {
    this.socket.terminate()
  }

  private send(message: FromClient): void {
    this.socket.send(JSON.stringify(message))
  }

  private receive(message: FromServer): void {
    if (!('q' in message || 'n' in message)) return
    const number = 'q' in message ? message.q : message.n
    const picture = this.pictures.get(number)
    // Returns before the waiting promise is looked up, so these early rows do not settle `open`.
    if (message.t === 'top') {
      if (picture) picture.top = message.rows
      return
    }
    if (message.t === 'changes') picture?.take(message)
    else if (picture) picture.ending = endingOf(message)
    this.awaited.get(number)?.(message)
    this.awaited.delete(number)
  }
}

function endingOf(message: FromServer): string {
  if (message.t === 'compare' && message.isOfOtherHistory) return 'other history'
  return message.t === 'refused' ? message.code : message.t
}

function decode(data: Buffer, isBinary: boolean): FromServer {
  if (!isBinary) return JSON.parse(data.toString()) as FromServer
  // The first four bytes hold the number, highest byte first (0, 0, 0, 7 is 7); the rest is
  // deflated JSON. The number goes back under the field name that belongs to the type, so
  // `receive` treats both forms alike.
  const message = JSON.parse(inflateSync(data.subarray(4)).toString()) as FromServer
  return { ...message, [numberField(message.t)]: data.readUInt32BE() }
}

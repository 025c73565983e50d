/*
 * Serves one socket from its greeting to its end. Incoming texts queue up and are read one at a
 * time; the first must be a `hello`, whose token is turned into rights. Whenever those rights
 * become outdated they are dropped and worked out again, and meanwhile live lists pause and calls
 * wait. Every way of ending goes through `release`, which can run more than once.
 */
import type { WebSocket } from 'ws'
import { DatabaseError } from '@/core/database/documents'
import { unauthenticatedClose, type FromServer } from '@/core/database/wire'
import type { Rights } from '../contract'
import type { Frame } from '../live/Frame'
import type { LiveLists } from '../live/LiveLists'
import { letOthersIn } from '../letOthersIn'
import type { Engine } from '../openDocumentStore'
import { answerCall } from './answerCall'
import { errorCodeFor } from './errorCodeFor'
import type { FairShares } from './FairShares'
import { Listenings, type Line } from './Listenings'
import { parseMessage, type CallMessage } from './messages'
import type { RightsWatch, WatchedRights } from './RightsWatch'

const protocolErrorClose = 1008
const tryAgainLaterClose = 1013
const helloWithinMs = 10_000
/** A reader who falls this far behind is cut off; he comes back and gets only what he lacks. */
const mostUnsentBytes = 64 * 2 ** 20

export interface Shared {
  engine: Engine
  lists: LiveLists
  rightsWatch: RightsWatch
  shares: FairShares
}

/** One browser tab. */
export class Connection implements Line {
  /**
   * Null before the greeting is accepted, during each renewal and after the end; `Listenings`
   * takes null as a pause.
   */
  rights: Rights | null = null
  private readonly listenings: Listenings
  private readonly helloTimer: NodeJS.Timeout
  private token: string | null = null
  /**
   * Outlives the rights, so that messages read during a renewal still count for the right account.
   */
  private uid = ''
  private watched: WatchedRights | null = null
  private renewal: Promise<void> | null = null
  private isWelcomed = false
  private isClosed = false
  private isResponsive = true
  private readonly unread: string[] = []
  private isReading = false
  private toldPosition = 0

  constructor(
    private readonly socket: WebSocket,
    private readonly shared: Shared,
  ) {
    this.listenings = new Listenings(shared.engine, shared.lists, this)
    this.helloTimer = setTimeout(() => socket.terminate(), helloWithinMs).unref()
    socket.on('message', (data) => this.receive(String(data)))
    socket.on('pong', () => (this.isResponsive = true))
    // Node throws an `error` event that nobody listens to, which could bring down the whole
    // server.
    socket.on('error', () => socket.terminate())
    socket.on('close', () => this.release())
  }

  get isGreeted(): boolean {
    return this.token !== null
  }

  send(message: FromServer): void {
    this.socket.send(JSON.stringify(message))
  }

  sendFrame(frame: Frame, number: number): void {
    // Looks at what is waiting before this frame is added, so a single frame may still go beyond
    // the limit.
    if (this.socket.bufferedAmount > mostUnsentBytes) this.socket.terminate()
    else this.socket.send(frame.numbered(number), { binary: frame.isBinary })
  }

  /** A quiet list must not keep an old position. */
  tellPosition(): void {
    const { position } = this.shared.engine.feed
    if (!this.rights || position === this.toldPosition) return
    const lists = this.listenings.upToDate()
    if (lists.length > 0) this.send({ t: 'position', position, lists })
    // Counts as told only when every list was up to date. If two of three were, those two are told
    // now and the next round tries again.
    if (lists.length === this.listenings.size) this.toldPosition = position
  }

  /** A network that vanished closes nothing: only silence since the last call tells. */
  dropIfSilent(): void {
    if (!this.isResponsive) return this.socket.terminate()
    this.isResponsive = false
    this.socket.ping()
  }

  terminate(): void {
    this.release()
    this.socket.terminate()
  }

  /** What this person has to wait for is left in his own line. */
  private receive(text: string): void {
    this.unread.push(text)
    // Pausing lets the network hold back the sender; messages that still arrive join the queue,
    // and `readOn` resumes the socket once it is empty.
    if (this.isReading) this.socket.pause()
    else void this.readOn()
  }

  private async readOn(): Promise<void> {
    this.isReading = true
    for (let text = this.unread.shift(); text !== undefined && !this.isClosed; text = this.unread.shift()) {
      await this.read(text)
    }
    // Nothing is awaited between finding the queue empty and this line, so no text can slip in
    // unread.
    this.isReading = false
    this.socket.resume()
  }

  private async read(text: string): Promise<void> {
    const message = parseMessage(text)
    // Both sides must agree: a `hello` is valid only without a token, anything else only with one.
    // So a second `hello` closes the connection just as a `ping` before the first does.
    if (!message || (message.t === 'hello') !== (this.token === null)) return this.close(protocolErrorClose)
    if (message.t === 'hello') return this.greet(message.token)

    if (message.t === 'ping') return this.send({ t: 'pong' })
    if (message.t === 'stop') return this.listenings.stop(message.q)
    await letOthersIn(text.length)
    // Waiting here holds back this connection's later messages, even a `ping`. The work itself is
    // not awaited below, so several calls can run at once within the share.
    const endShare = await this.shared.shares.begin(this.uid, text.length)
    if (message.t === 'listen') void this.listenings.start(message).then(() => endShare())
    else void this.answer(message, text.length).then(endShare)
  }

  /** Nothing more is taken in until the token has been accepted. */
  private async greet(token: string): Promise<void> {
    this.socket.pause()
    clearTimeout(this.helloTimer)
    this.token = token
    this.renewRights(token)
    await this.renewal
  }

  /** Gives the length of the answer. */
  private async answer(call: CallMessage, bytes: number): Promise<number> {
    const { engine } = this.shared
    try {
      const frame = await answerCall(engine, () => this.currentRights(), call, bytes)
      this.sendFrame(await frame.packAhead(), call.n)
      return frame.length
    } catch (error) {
      this.send({ t: 'failed', n: call.n, code: errorCodeFor(error, engine.report, `answering a ${call.t}`) })
      return 0
    }
  }

  private async currentRights(): Promise<Rights> {
    // A loop, because a renewal that was outdated on arrival has already started the next one when
    // this wakes up.
    while (this.renewal) await this.renewal
    if (!this.rights) throw new DatabaseError('unavailable')
    return this.rights
  }

  /** Pauses every list at once: what is handed on from now is judged by the new rights. */
  private renewRights(token: string): void {
    this.dropRights()
    let isOutdated = false
    // During a renewal there is nothing to release yet, so the news is only noted and the work
    // starts over once the result is in.
    const onOutdated = () => (this.renewal ? (isOutdated = true) : this.renewRights(token))
    this.renewal = this.shared.rightsWatch.watch(token, onOutdated).then(
      (watched) => {
        this.renewal = null
        this.watched = watched
        // `release` ran before `watched` was set, so the watch that arrived late has to be given
        // up here.
        if (this.isClosed) this.dropRights()
        else if (!watched) this.close(unauthenticatedClose)
        else if (isOutdated) this.renewRights(token)
        else this.adopt(watched.rights)
      },
      (error: unknown) => {
        this.renewal = null
        this.shared.engine.report(error, 'working out rights')
        this.close(tryAgainLaterClose)
      },
    )
  }

  private adopt(rights: Rights): void {
    // The rights must be set before the lists are reviewed, or their listeners would still report
    // a pause. The welcome goes out ahead of the review, and only once per connection.
    this.rights = rights
    this.uid = rights.uid
    if (!this.isWelcomed) this.send({ t: 'welcome', uid: rights.uid })
    this.isWelcomed = true
    this.listenings.reviewAll(rights)
  }

  private dropRights(): void {
    this.watched?.release()
    this.watched = null
    this.rights = null
  }

  private close(code: number): void {
    this.release()
    this.socket.close(code)
  }

  private release(): void {
    // Set first: it ends the reading loop and tells a renewal still under way to drop its result.
    this.isClosed = true
    clearTimeout(this.helloTimer)
    this.dropRights()
    this.listenings.stopAll()
  }
}

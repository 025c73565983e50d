import { DatabaseError } from '@/core/database/documents'
import { numberField, socketPath, unauthenticatedClose, type FromClient, type FromServer } from '@/core/database/wire'
import { connectionNeeded } from './errors'
import { backOffMs } from './pacing'
import type { DatabaseOptions } from './types'

export type ListMessage = Extract<FromServer, { q: number } | { t: 'position' }>
type WithoutNumber<M> = M extends { n: number } ? Omit<M, 'n'> : never
type Call = WithoutNumber<FromClient>
type Reply<C extends Call> = Extract<
  FromServer,
  { t: { get: 'rows'; read: 'rows'; count: 'count'; write: 'answers' }[C['t']] }
>

export interface ConnectionEvents {
  /** A new socket is ready; it knows nothing of what the last one listened to. */
  onOpened(): void
  onClosed(): void
  onStateChange(): void
  onTokenRefused(): void
  onListMessage(message: ListMessage): void
}

// Silence is counted in beats, not by the clock: a page that was busy or asleep has not been listening.
const beatMs = 1000
const beatsUntilPing = 2
const beatsUntilOffline = 4
const mostBeatsUntilClosed = 32

/** One WebSocket a tab. It comes back by itself. */
export class Connection {
  /** `connecting` only until the first attempt with a token has ended. */
  state: 'connecting' | 'online' | 'offline' = 'connecting'
  /** The server has welcomed the present socket, though it may have fallen silent since. */
  isOpen = false
  /** No further attempt is made with this token. */
  isEnded = false
  private socket: WebSocket | null = null
  private calls = new Map<number, { resolve(reply: FromServer): void; reject(error: Error): void }>()
  private waitingForAttempt: (() => void)[] = []
  private lastNumber = 0
  private failedAttempts = 0
  private beats = 0
  private silentBeats = 0
  /** When the server was asked for a sign of life, until it has given one. */
  private askedAt: number | null = null
  /** How long the last one took to come: on a slow line silence means less. */
  private beatsToAnswer = 0
  private beatsUntilClosed = beatsUntilOffline
  private unsentBytes = 0
  private retry?: ReturnType<typeof setTimeout>
  private readonly heart = setInterval(() => this.beat(), beatMs)

  constructor(
    private readonly options: DatabaseOptions,
    public token: string,
    private readonly events: ConnectionEvents,
  ) {
    globalThis.addEventListener?.('online', this.open)
    this.open()
  }

  nextNumber(): number {
    return ++this.lastNumber
  }

  send(message: FromClient): void {
    if (this.socket && this.socket.readyState === this.socket.OPEN) this.socket.send(JSON.stringify(message))
  }

  /** Without a connection it makes an attempt at once, and fails with that. */
  async reached(): Promise<void> {
    if (this.state !== 'online' && !this.isEnded) {
      this.open()
      await new Promise<void>((resolve) => this.waitingForAttempt.push(resolve))
    }
    if (this.state !== 'online') throw this.failure()
  }

  async call<C extends Call>(call: C): Promise<Reply<C>> {
    await this.reached()
    const n = this.nextNumber()
    try {
      return (await new Promise<FromServer>((resolve, reject) => {
        if (this.state !== 'online') throw this.failure()
        this.calls.set(n, { resolve, reject })
        this.send({ ...call, n } as FromClient)
      })) as Reply<C>
    } catch (error) {
      // Cut off by a new token. Any call may be repeated: writes carry their ids.
      if (this.state === 'connecting') return this.call(call)
      throw error
    }
  }

  changeToken(token: string): void {
    if (token === this.token) return
    this.token = token
    this.isEnded = false
    this.state = 'connecting'
    this.dropSocket()
    this.failCalls()
    this.open()
  }

  close(): void {
    clearInterval(this.heart)
    globalThis.removeEventListener?.('online', this.open)
    this.end()
  }

  private readonly open = (): void => {
    if (this.socket || this.isEnded) return
    clearTimeout(this.retry)
    const Socket = this.options.WebSocket ?? WebSocket
    const socket = new Socket(this.options.address.replace(/^http/, 'ws') + socketPath) as WebSocket
    this.socket = socket
    this.silentBeats = 0
    socket.binaryType = 'arraybuffer'

    // Unpacking takes its time, and nothing may overtake a packed frame.
    let frames = Promise.resolve()
    socket.onmessage = ({ data }: MessageEvent<string | ArrayBuffer>) => {
      if (socket === this.socket) this.silentBeats = 0
      frames = frames
        .then(async () => {
          const message = typeof data === 'string' ? (JSON.parse(data) as FromServer) : await unpacked(data)
          if (socket === this.socket) this.receive(message)
        })
        .catch((error: unknown) => {
          console.error('Database: a message could not be taken in:', error)
          if (socket === this.socket) this.startOver()
        })
    }
    socket.onopen = () => socket === this.socket && this.askForLife({ t: 'hello', token: this.token })
    // `close` follows every error, but `ws` throws those that nobody listens to.
    socket.onerror = () => {}
    socket.onclose = ({ code }) => {
      if (socket !== this.socket) return
      if (code !== unauthenticatedClose) return this.startOver()
      this.end()
      this.events.onTokenRefused()
    }
  }

  private askForLife(message: FromClient): void {
    this.askedAt = this.beats
    this.send(message)
  }

  private receive(message: FromServer): void {
    if (message.t === 'welcome' || message.t === 'pong') {
      // No longer, since it may have waited behind a long list.
      this.beatsToAnswer = Math.min(beatsUntilOffline, this.beats - (this.askedAt ?? this.beats))
      this.askedAt = null
    }
    if (message.t === 'welcome') {
      this.isOpen = true
      this.events.onOpened()
    }
    if (this.isOpen) this.setState('online')

    if (message.t === 'pong') {
      this.failedAttempts = 0
      this.beatsUntilClosed = beatsUntilOffline + this.beatsToAnswer
    } else if ('n' in message) {
      const call = this.calls.get(message.n)
      this.calls.delete(message.n)
      if (message.t !== 'failed') call?.resolve(message)
      else call?.reject(message.code === 'unavailable' ? connectionNeeded() : new DatabaseError(message.code))
    } else if (message.t !== 'welcome') {
      this.failedAttempts = 0
      this.events.onListMessage(message)
    }
  }

  /** A network that has vanished closes nothing: only silence tells. */
  private beat(): void {
    this.beats++
    if (!this.socket) return
    const isUploading = this.socket.bufferedAmount < this.unsentBytes
    this.silentBeats = isUploading ? 0 : this.silentBeats + 1
    this.unsentBytes = this.socket.bufferedAmount

    // Asked again before the answer has come, it would seem to come at once.
    if (this.silentBeats === beatsUntilPing && this.askedAt === null) this.askForLife({ t: 'ping' })
    if (this.silentBeats >= beatsUntilOffline + this.beatsToAnswer) this.setState('offline')
    if (this.silentBeats >= this.beatsUntilClosed) {
      // On a slow line a long message sounds like silence, so the next socket gets more time to bring it.
      this.beatsUntilClosed = Math.min(2 * this.beatsUntilClosed, mostBeatsUntilClosed)
      this.startOver()
    }
  }

  private startOver(): void {
    this.dropSocket()
    this.retry = setTimeout(this.open, backOffMs(this.failedAttempts++, 100, 8000))
    this.setState('offline')
  }

  private end(): void {
    this.isEnded = true
    this.dropSocket()
    this.setState('offline')
  }

  private dropSocket(): void {
    clearTimeout(this.retry)
    this.askedAt = null
    this.socket?.close()
    this.socket = null
    this.isOpen = false
    this.events.onClosed()
  }

  private setState(state: 'online' | 'offline'): void {
    const hasChanged = state !== this.state
    this.state = state
    if (state === 'offline') this.failCalls()
    for (const resolve of this.waitingForAttempt.splice(0)) resolve()
    if (hasChanged) this.events.onStateChange()
  }

  private failCalls(): void {
    for (const { reject } of this.calls.values()) reject(this.failure())
    this.calls.clear()
  }

  private failure(): DatabaseError {
    return this.isEnded ? new DatabaseError('unauthenticated') : connectionNeeded()
  }
}

async function unpacked(frame: ArrayBuffer): Promise<FromServer> {
  const stream = new Response(frame.slice(4)).body!.pipeThrough(new DecompressionStream('deflate'))
  const message = (await new Response(stream).json()) as FromServer
  return { ...message, [numberField(message.t)]: new DataView(frame).getUint32(0) }
}

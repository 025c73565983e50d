import pg from 'pg'

const quietMs = 5
const reconnectMs = 500

/** Tells the other servers that there is something new in the log. Nothing is lost while it is out of order. */
export class Doorbell {
  private client: pg.Client | null = null
  private state: 'idle' | 'ringing' | 'ringing again' = 'idle'
  private isClosed = false

  constructor(
    private readonly pool: pg.Pool,
    private readonly onRing: () => void,
  ) {}

  async open(): Promise<void> {
    if (this.isClosed) return
    const client = new pg.Client(this.pool.options)
    client.on('error', () => void client.end())
    client.once('end', () => {
      this.client = null
      setTimeout(() => void this.open(), reconnectMs).unref()
    })
    try {
      await client.connect()
      const { rows } = await client.query<{ pid: number }>('select pg_backend_pid() as pid')
      client.on('notification', ({ processId }) => processId !== rows[0].pid && this.onRing())
      // A NOTIFY would wait for the disk like a write.
      await client.query('set synchronous_commit = off; listen document_changes')
      this.client = client
      if (this.isClosed) await client.end()
    } catch {
      void client.end()
    }
  }

  /** At once, then at most every few milliseconds. */
  ring(): void {
    if (this.state !== 'idle') this.state = 'ringing again'
    else if (this.client) void this.notify(this.client)
  }

  async close(): Promise<void> {
    this.isClosed = true
    await this.client?.end()
  }

  private async notify(client: pg.Client): Promise<void> {
    this.state = 'ringing'
    await client.query('notify document_changes').catch(() => {})
    setTimeout(() => {
      const isWantedAgain = this.state === 'ringing again'
      this.state = 'idle'
      if (isWantedAgain) this.ring()
    }, quietMs)
  }
}

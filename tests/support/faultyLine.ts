import { once } from 'node:events'
import { connect, createServer, type AddressInfo, type Socket } from 'node:net'

/** The network between a client and a server, with the faults of a real one. */
export class FaultyLine {
  address = ''
  bytesFromServer = 0
  /** `down` refuses connections. `silent` swallows everything, `deaf` only what the server says. */
  private state: 'up' | 'down' | 'silent' | 'deaf' = 'up'
  private readonly sockets = new Set<Socket>()
  private readonly server = createServer((client) => this.carry(client))

  constructor(public serverPort: number) {}

  async open(): Promise<this> {
    await once(this.server.listen(0, '127.0.0.1'), 'listening')
    this.address = `http://127.0.0.1:${(this.server.address() as AddressInfo).port}`
    return this
  }

  /** A connection that has lost bytes cannot go on, so it ends when the line is mended. */
  set(state: FaultyLine['state']): void {
    const mustCut = state === 'down' || (state === 'up' && this.state !== 'up')
    this.state = state
    if (mustCut) for (const socket of this.sockets) socket.destroy()
  }

  async close(): Promise<void> {
    this.set('down')
    await once(this.server.close(), 'close')
  }

  private carry(client: Socket): void {
    if (this.state === 'down') return void client.destroy()
    const server = connect(this.serverPort, '127.0.0.1')
    for (const socket of [client, server]) {
      this.sockets.add(socket.setNoDelay())
      socket.on('error', () => {})
      socket.on('close', () => {
        this.sockets.delete(socket)
        client.end()
        server.end()
      })
    }
    client.on('data', (bytes) => this.state !== 'silent' && server.write(bytes))
    server.on('data', (bytes) => {
      if (this.state !== 'up') return
      this.bytesFromServer += bytes.length
      client.write(bytes)
    })
  }
}

import { createServer, type Socket } from 'node:net'

export interface Letter {
  to: string
  /** Headers and body, decoded. */
  text: string
}

/** A mail server that keeps what it is sent. */
export async function openMailbox(): Promise<{ url: string; letters: Letter[]; close(): void }> {
  const letters: Letter[] = []
  const server = createServer((socket) => receive(socket, letters))
  await new Promise<void>((resolve) => server.listen(0, '127.0.0.1', resolve))
  const address = server.address()
  const port = address && typeof address === 'object' ? address.port : 0
  return { url: `smtp://127.0.0.1:${port}`, letters, close: () => void server.close() }
}

function receive(socket: Socket, letters: Letter[]) {
  let [waiting, to, isData] = ['', '', false]
  const say = (line: string) => socket.write(`${line}\r\n`)
  say('220 mailbox')
  socket.on('error', () => {})
  socket.on('data', (bytes) => {
    waiting += bytes.toString('latin1')
    for (;;) {
      const end = isData ? '\r\n.\r\n' : '\r\n'
      const at = waiting.indexOf(end)
      if (at < 0) return
      const part = waiting.slice(0, at)
      waiting = waiting.slice(at + end.length)
      if (isData) letters.push({ to, text: decoded(part) })
      else if (/^RCPT/i.test(part)) to = /<(.*?)>/.exec(part)?.[1] ?? ''
      const wantsData = !isData && /^DATA/i.test(part)
      isData = wantsData
      if (/^QUIT/i.test(part)) return socket.end('221 bye\r\n')
      say(wantsData ? '354 go on' : '250 ok')
    }
  })
}

function decoded(source: string): string {
  const [headers, ...body] = source.split('\r\n\r\n')
  const content = body.join('\r\n\r\n')
  if (/transfer-encoding: base64/i.test(headers)) return `${headers}\n${Buffer.from(content, 'base64').toString()}`
  const bytes = content
    .replace(/=\r\n/g, '')
    .replace(/=([\dA-F]{2})/g, (_, hex: string) => String.fromCharCode(parseInt(hex, 16)))
  return `${headers}\n${Buffer.from(bytes, 'latin1').toString()}`
}

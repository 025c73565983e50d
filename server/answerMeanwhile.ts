import { once } from 'node:events'
import { createServer } from 'node:http'
import { translate } from '@/core/texts/text'
import type { Settings } from './settings'
import { loadServerTexts } from './texts'

const look =
  'margin:0;min-height:100vh;display:grid;place-content:center;text-align:center;padding:24px;box-sizing:border-box;' +
  'background:linear-gradient(135deg,#0a0e1a 20%,#1c1a4a);color:#fff;font:500 16px/24px system-ui,sans-serif'

/**
 * Tells whoever opens a page that the server is still preparing its data; the page then looks again by itself. An app
 * that is open already gets no answer, so that it goes on as without a connection. Gives the function that ends this.
 */
export async function answerMeanwhile({ PORT, HOST }: Pick<Settings, 'PORT' | 'HOST'>): Promise<() => Promise<void>> {
  loadServerTexts()
  const page = `<!doctype html><html lang="pl"><meta charset="utf-8"><meta name="viewport" content="width=device-width">
    <title>KELVO</title><body style="${look}"><p>${translate('server.starting')}</p>`
  const server = createServer((request, response) => {
    const isExpected = request.url === '/health' || request.headers.accept?.includes('text/html')
    if (request.method !== 'GET' || !isExpected) return void request.socket.destroy()
    response.writeHead(503, {
      'content-type': 'text/html; charset=utf-8',
      'cache-control': 'no-store',
      'retry-after': '3',
      refresh: '3',
    })
    response.end(page)
  })
  await once(server.listen(PORT, HOST), 'listening')
  return async () => {
    const closed = once(server.close(), 'close')
    server.closeAllConnections()
    await closed
  }
}

import { existsSync, readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { gzipSync } from 'node:zlib'
import serveStatic from '@fastify/static'
import type { FastifyInstance, FastifyReply } from 'fastify'
import { appVersion } from '@/core/appVersion'
import type { PublicSettings } from '@/core/settings'
import { Refusal } from '../functions/frame/Refusal'
import { refuse } from '../functions/frame/refuse'
import { say } from '../say'
import { contentPolicyFor } from './contentPolicy'
import { withSettings } from './withSettings'

/** The referrer's page under its second name: there it is the form for his clients. */
const clientFormAddress = 'p'

/** The built client: its files, each folder of `pages/` under its name, and the app at every other page address. */
export async function servePages(app: FastifyInstance, given: PublicSettings, folder: string | null): Promise<void> {
  const settings = { ...given, guideVideos: guideVideosIn(folder ?? 'public') }
  app.get('/version.json', (_request, reply) => reply.header('cache-control', 'no-store').send({ version: appVersion }))
  // `npm run dev` serves the pages itself and asks here for what to write into them.
  app.get('/settings.json', () => settings)

  const sendApp = folder && (await serveBuilt(app, settings, folder))
  app.setNotFoundHandler((request, reply) => {
    const wantsPage = request.method === 'GET' && request.headers.accept?.includes('text/html')
    if (sendApp && wantsPage && !/^\/(fn|api|assets|files|drawio)\//.test(request.url)) return sendApp(reply)
    return refuse(reply, new Refusal(404, say('server.unknownAddress')))
  })
}

function guideVideosIn(folder: string): string[] {
  const videos = join(folder, 'hologram')
  return existsSync(videos) ? readdirSync(videos) : []
}

async function serveBuilt(app: FastifyInstance, settings: PublicSettings, folder: string) {
  await app.register(serveStatic, {
    root: folder,
    index: false,
    preCompressed: true,
    cacheControl: false,
    allowedPath: (path) => !path.endsWith('.html'),
    // The names of built files change with their content.
    setHeaders: (response, path) =>
      response.setHeader('cache-control', path.includes('/assets/') ? 'max-age=31536000, immutable' : 'no-cache'),
  })

  const pages = join(folder, 'pages')
  for (const name of existsSync(pages) ? readdirSync(pages) : []) {
    const send = pageSender(join(pages, name, 'index.html'), settings)
    const addresses = [name, ...(name === 'polecam' ? [clientFormAddress] : [])]
    for (const url of addresses.flatMap((address) => [`/${address}`, `/${address}/*`])) {
      app.get(url, (_request, reply) => send(reply.header('x-robots-tag', 'noindex')))
    }
  }

  const sendApp = pageSender(join(folder, 'index.html'), settings)
  app.get('/', (_request, reply) => sendApp(reply))
  return sendApp
}

function pageSender(file: string, settings: PublicSettings) {
  const html = withSettings(readFileSync(file, 'utf8'), settings)
  const packed = gzipSync(html)
  const headers = {
    'cache-control': 'no-cache',
    vary: 'accept-encoding',
    'content-security-policy': contentPolicyFor(html),
  }
  return (reply: FastifyReply) => {
    reply.headers(headers).type('text/html; charset=utf-8')
    const takesGzip = reply.request.headers['accept-encoding']?.includes('gzip')
    return takesGzip ? reply.header('content-encoding', 'gzip').send(packed) : reply.send(html)
  }
}

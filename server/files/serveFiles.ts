import type { FastifyInstance, FastifyRequest } from 'fastify'
import { z } from 'zod'
import { acceptsFileType } from '@/core/limits/fileRules'
import { storagePath } from '@/core/database/paths'
import { escapeHtml } from '@/core/texts/escapeHtml'
import type { Caller } from '../access/caller'
import { admitUpload, mostBytesOfAccount } from '../admitUpload'
import type { Identify } from '../database/contract'
import { proveCaller } from '../functions/frame/proveCaller'
import { Refusal } from '../functions/frame/Refusal'
import { smallPage } from '../functions/frame/smallPage'
import { say } from '../say'
import type { Services } from '../services'
import { fileAddress } from './fileAddress'
import type { FileFolder } from './fileFolder'
import { fileResponse } from './fileResponse'
import type { StoredFile } from './store'
import { typeOfBytes } from './typeOfBytes'

const folderFiles = import.meta.glob<Record<string, FileFolder>>('./folders/*.ts', { eager: true })
const folders = Object.values(folderFiles).flatMap((file) => Object.values(file))

const named = z.union([z.object({ path: z.string().max(600) }), z.object({ key: z.string().regex(/^[\w-]+$/) })])
const noRight = () => new Refusal(403, say('server.noRight'), { code: 'storage/unauthorized' })
const unknownFile = () => new Refusal(400, say('server.unknownFile'), { code: 'storage/object-not-found' })

export function serveFiles(
  app: FastifyInstance,
  { files, documents, settings }: Services,
  identify: Identify<Caller>,
): void {
  const described = (file: StoredFile) => {
    const { path, type, size } = file
    return { ok: true, path, type, size, url: fileAddress(settings, file) }
  }

  /** The place that a request names by `path`, or by the `key` of a file's address. Null when that key has died. */
  async function placeOf(request: FastifyRequest) {
    const caller = await proveCaller(request, identify)
    const { data } = named.safeParse(request.query)
    if (!data) throw new Refusal(400, say('server.wrongInput'))
    const path = 'path' in data ? data.path : (await files.findByKey(data.key))?.path
    if (path === undefined) return null

    const [name, ...segments] = path.split('/')
    const folder = folders.find((folder) => folder.name === name && folder.depth === segments.length)
    if (!folder || storagePath(name, ...segments) !== path) throw noRight()
    return { path, folder, asking: { caller, documents, segments, isNew: request.method === 'PUT' } }
  }

  async function placeForUpload(request: FastifyRequest) {
    const place = await placeOf(request)
    if (!place || !(await place.folder.mayWrite(place.asking))) throw noRight()
    return place
  }

  void app.register(async (routes) => {
    // An upload is read only once its sender and its limit are known.
    routes.removeAllContentTypeParsers()
    routes.addContentTypeParser('*', (_request, _stream, done) => done(null))

    routes.put('/files/stored', async (request, reply) => {
      const { folder, asking } = await placeForUpload(request)
      const size = Number(request.headers['content-length']) || folder.limit.maxBytes
      if (size <= folder.limit.maxBytes) admitUpload(reply, asking.caller.uid, size, mostBytesOfAccount)
      const bytes = await readUpload(request, folder.limit.maxBytes)
      // Meanwhile the sender may have been blocked, or have lost the client.
      const place = await placeForUpload(request)
      if (!acceptsFileType(place.folder.limit, typeOfBytes(bytes)))
        throw new Refusal(400, say('server.fileTypeRefused'))
      return described(await files.save(place.path, bytes, place.asking.caller.uid))
    })

    routes.get('/files/stored', async (request) => {
      const place = await placeOf(request)
      const file = place && (await files.find(place.path))
      if (!place || !file) throw unknownFile()
      if (!(await (place.folder.mayRead ?? place.folder.mayWrite)(place.asking, file))) throw noRight()
      return described(file)
    })

    routes.delete('/files/stored', async (request) => {
      const place = await placeOf(request)
      if (place && !(await place.folder.mayWrite(place.asking))) throw noRight()
      if (place) await files.delete(place.path)
      return { ok: true }
    })
  })

  app.get<{ Params: { key: string } }>('/files/:key(^[\\w-]{32}$)/*', async (request) => {
    const file = await files.findByKey(request.params.key)
    if (!file) {
      // Such a link may have gone to a client, who opens it on his phone.
      const title = say('server.unknownFile')
      return smallPage({ title, body: `<h1>${escapeHtml(title)}</h1>`, status: 404 })
    }
    return fileResponse(files, file, request.headers.range)
  })
}

async function readUpload(request: FastifyRequest, maxBytes: number): Promise<Buffer> {
  const tooLarge = new Refusal(413, say('server.fileTooLarge'))
  if (Number(request.headers['content-length']) > maxBytes) throw tooLarge

  const chunks: Buffer[] = []
  let size = 0
  for await (const chunk of request.raw) {
    size += chunk.length
    if (size > maxBytes) throw tooLarge
    chunks.push(chunk)
  }
  return Buffer.concat(chunks)
}

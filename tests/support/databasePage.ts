// The page's own database in a real browser, with nothing of the app around it.
import { resolve } from 'node:path'
import type { FastifyInstance } from 'fastify'
import { build, type Rolldown } from 'vite'
import type * as database from '@/platform/database'

declare global {
  /** On the page that `databasePageRoutes` serves. */
  const client: typeof database
}

/** Serves the page at `/`. The browser keeps it, so that it can be reloaded without a network. */
export async function databasePageRoutes(): Promise<(app: FastifyInstance) => void> {
  const [bundle] = (await build({
    configFile: false,
    logLevel: 'error',
    resolve: { tsconfigPaths: true },
    build: {
      write: false,
      lib: { entry: resolve('src/platform/database/index.ts'), name: 'client', formats: ['iife'] },
    },
  })) as Rolldown.RolldownOutput[]
  const page = `<!doctype html><meta charset="utf-8"><link rel="icon" href="data:,"><script>${bundle.output[0].code}</script>`
  return (app) => app.get('/', (_, reply) => reply.type('text/html').header('cache-control', 'max-age=3600').send(page))
}

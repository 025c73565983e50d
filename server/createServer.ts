/*
 * Puts the back end together from settings and a database pool. What other parts lean on is opened
 * first: the secret, counters, files and documents, then the providers and accounts built on them.
 * These are bundled as services, which the routes and the jobs share. Jobs start once the routes
 * are registered, and listening is left to the caller, who gets the app back along with a way to
 * close it all.
 */
import type { FastifyInstance } from 'fastify'
import type { Pool } from 'pg'
import { applyPublicSettings } from '@/core/settings'
import { collectionLayouts } from './access/allRules'
import type { Caller } from './access/caller'
import { createIdentify } from './access/identify'
import { openAccounts } from './accounts/openAccounts'
import { serveAccounts } from './accounts/serveAccounts'
import { openCounters } from './counters'
import { createApp } from './createApp'
import type { Identify } from './database/contract'
import { openDocumentStore } from './database/openDocumentStore'
import { serveDatabase } from './database/serveDatabase'
import { formerAddresses } from './files/formerAddresses'
import { serveFiles } from './files/serveFiles'
import { openFileStore } from './files/store'
import { serveFunctions } from './functions/frame/serveFunctions'
import { allFollowers, allJobs } from './jobs/frame/allJobs'
import { renewCopies } from './jobs/frame/renewCopies'
import { type Jobs, startJobs } from './jobs/frame/startJobs'
import { serveDrawio } from './pages/serveDrawio'
import { servePages } from './pages/servePages'
import { chooseProviders } from './providers/chooseProviders'
import type { Providers } from './providers/contract'
import { accountsSecret } from './secrets'
import { serveHealth } from './serveHealth'
import type { Services } from './services'
import { publicSettingsOf, type Settings } from './settings'
import { loadServerTexts } from './texts'

export interface Server extends Services {
  app: FastifyInstance
  identify: Identify<Caller>
  jobs: Jobs
  close(): Promise<void>
}

export interface ServerOptions {
  /** The built client; without it the server answers everything but pages. */
  clientFolder?: string
  /** For tests: services in place of the configured ones, and jobs that run only when called. */
  providers?: Partial<Providers>
  jobsByHand?: boolean
}

/** The whole back end on a database, ready to listen. */
export async function createServer(settings: Settings, pool: Pool, options: ServerOptions = {}): Promise<Server> {
  const publicSettings = publicSettingsOf(settings)
  applyPublicSettings(publicSettings)
  loadServerTexts()

  const app = createApp(settings)
  const { log } = app
  const secret = await accountsSecret(settings, pool)
  const counters = await openCounters(pool)
  const files = await openFileStore(pool)
  const store = await openDocumentStore({ pool, layouts: collectionLayouts, followers: allFollowers, log })
  const documents = store.asServer
  publicSettings.formerUrls = await formerAddresses(pool, settings.PUBLIC_URL)
  // The former addresses come out of the database, so the settings are applied a second time; the
  // steps in between already needed the first.
  applyPublicSettings(publicSettings)
  // The later spread wins: a provider given in the options replaces the configured one, and the
  // rest stay.
  const providers = { ...chooseProviders(settings, documents), ...options.providers }
  const accounts = await openAccounts({ pool, settings, secret, documents, providers, counters, log })
  const identify = createIdentify({
    checkToken: accounts.checkToken,
    documents,
    // Uses the same key as the function, so both draw on one hourly allowance per user. A refused
    // search is counted as well, since take adds before it judges.
    async countSearch(uid) {
      const rate = { limit: settings.LIMIT_USER_SEARCHES_PER_HOUR, windowMs: 3_600_000 }
      // With the calls of that function.
      return (await counters.take(['findUserByEmail', uid], rate)).isAllowed
    },
  })
  const services: Services = { settings, secret, log, pool, store, documents, accounts, files, providers, counters }

  serveHealth(app, pool)
  serveDatabase(app, { store, identify })
  serveAccounts(app, { ...services, identify })
  serveFiles(app, services, identify)
  serveFunctions(app, services, identify)
  serveDrawio(app)
  await servePages(app, publicSettings, options.clientFolder ?? null)
  await renewCopies(services, allJobs)
  const jobs = startJobs(services, allJobs, { byHand: options.jobsByHand })

  return {
    ...services,
    app,
    identify,
    jobs,
    // Requests end first, so that none arrives while the jobs stop. The store goes last, because a
    // job that is still finishing may need it.
    async close() {
      await app.close()
      await jobs.stop()
      await store.close()
    },
  }
}

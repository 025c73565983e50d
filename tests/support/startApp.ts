import type { Browser, BrowserContextOptions, Page } from 'playwright-core'
import { expect } from 'vitest'
import { ensureOwner } from '@server/accounts/ensureOwner'
import { describeAccount } from '@server/accounts/sessions'
import { fillDemoOffice } from '@server/demo/fillDemoOffice'
import { startTestServer, type TestServer, type TestServerOptions } from '@server/testing/startTestServer'
import { desktop, launchBrowser } from './browser'
import { signedInStorage } from './signedInStorage'

export const demoPassword = 'demo-password'

const defaultDemoClients = 60
const patienceMs = 30_000

interface AppOptions extends Omit<TestServerOptions, 'clientFolder'> {
  /** Fills in the sample office; a number says with how many clients. Without it there is no account at all. */
  demo?: boolean | number
  /** More switches for Chromium, such as those of its fake microphone. */
  browserSwitches?: readonly string[]
}

interface PageOptions {
  path?: string
  /** Added to the device's local storage; null takes a planted key out. */
  storage?: Record<string, string | null>
  /** The device's clock starts at this moment, which must not lie in the future, and runs on. */
  now?: Date
  /** Runs before the page is loaded: for routes, clocks and scripts. */
  prepare?: (page: Page) => unknown
}

export interface TestApp extends Omit<TestServer, 'close'> {
  browser: Browser
  /** A new device on which nobody is signed in. */
  open(device?: BrowserContextOptions, options?: PageOptions): Promise<Page>
  /** A new device on which this person is signed in. "agent" is short for "agent@kelvo.example". */
  openAs(person: string | { email: string }, device?: BrowserContextOptions, options?: PageOptions): Promise<Page>
  uidOf(person: string): Promise<string>
  /** Closes all devices, and fails when a page threw, crashed in drawing or broke the content policy. */
  closePages(): Promise<void>
  close(): Promise<void>
}

/** The built client on a server and a database of its own, and a browser to open it in. */
export async function startApp({ demo, browserSwitches, ...options }: AppOptions = {}): Promise<TestApp> {
  const [server, browser] = await Promise.all([
    startTestServer({ ...options, clientFolder: `${process.env.TEST_BUILD_DIR}/client` }),
    launchBrowser(browserSwitches),
  ])
  if (demo) await addDemoOffice(server, demo === true ? defaultDemoClients : demo)
  const faults: string[] = []

  async function open(device = desktop, { path = '/', storage = {}, now, prepare }: PageOptions = {}) {
    const planted = Object.entries({ kelvo_onboarding_dismissed: 'true', ...storage })
    const localStorage = planted.flatMap(([name, value]) => (value === null ? [] : { name, value }))
    const storageState = { cookies: [], origins: [{ origin: server.url, localStorage }] }
    const page = await (await browser.newContext({ ...device, baseURL: server.url, storageState })).newPage()
    page.setDefaultTimeout(patienceMs)
    page.on('pageerror', (error) => faults.push(error.stack ?? error.message))
    page.on('console', (line) => /Content Security Policy|Render crash/.test(line.text()) && faults.push(line.text()))
    if (now) await page.clock.install({ time: now })
    await prepare?.(page)
    // By the page's own clock, which a test may have set to another day.
    if (storage.lastBriefingDate !== null) await page.addInitScript(markBriefingSeen)
    if (!storage.kelvo_session) await page.addInitScript(markCoachSeen)
    await page.goto(path)
    return page
  }

  async function uidOf(person: string) {
    const login = await server.accounts.findByEmail(person.includes('@') ? person : `${person}@kelvo.example`)
    if (!login) throw new Error(`There is no account "${person}".`)
    return login.uid
  }

  async function closePages() {
    await Promise.all(browser.contexts().map((context) => context.close()))
    expect(faults.splice(0), 'faults in the pages').toEqual([])
  }

  return {
    ...server,
    browser,
    open,
    uidOf,
    closePages,
    // The guide would open by itself for whoever has no client yet.
    addPerson: (name, profile = {}, password) =>
      server.addPerson(name, profile && { hologramGuideOptOut: true, ...profile }, password),
    async openAs(person, device, options) {
      const token = await server.accounts.openSession(await uidOf(typeof person === 'string' ? person : person.email))
      const account = await describeAccount(server.accounts.context, token)
      return open(device, {
        ...options,
        storage: { ...signedInStorage({ token, account }, options?.now), ...options?.storage },
      })
    },
    close: () => closePages().finally(() => Promise.all([browser.close(), server.close()])),
  }
}

function markBriefingSeen(): void {
  if (window === top && location.protocol === 'http:')
    localStorage.setItem('lastBriefingDate', new Date().toDateString())
}

/** For whoever signs in by hand: his marker cannot be planted, as it holds his id. */
function markCoachSeen(): void {
  const { getItem } = Storage.prototype
  Storage.prototype.getItem = function (key) {
    return key.startsWith('kelvo_coach_shown_') ? '1' : getItem.call(this, key)
  }
}

async function addDemoOffice(server: TestServer, clientCount: number): Promise<void> {
  const { documents, accounts, settings } = server
  const owner = await ensureOwner({ documents, accounts, settings: { ...settings, OWNER_PASSWORD: demoPassword } })
  await fillDemoOffice(server, { owner: owner!, password: demoPassword, clientCount })
}

// Copy, queue and lock in Chromium's own storage.
import { randomBytes } from 'node:crypto'
import type { Browser, Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { ListDelivery } from '@/platform/database'
import { launchBrowser } from '../support/browser'
import { startCardServers, type Card, type CardServers } from '../support/cardServers'
import { databasePageRoutes } from '../support/databasePage'
import { FaultyLine } from '../support/faultyLine'

declare global {
  var shown: ListDelivery<Card> | undefined
}

const cardCount = 2000
let browser: Browser
let servers: CardServers
let line: FaultyLine

beforeAll(async () => {
  browser = await launchBrowser()
  servers = await startCardServers(1, await databasePageRoutes())
  line = await new FaultyLine(servers.ports[0]).open()
  await servers.documents.set(['people', 'ada'], {})
  await servers.documents.batch((batch) => {
    for (let n = 0; n < cardCount; n++) {
      batch.set(['cards', `c${n}`], { owner: 'ada', amount: 0, note: randomBytes(200).toString('hex') })
    }
  })
})

afterAll(async () => {
  await browser.close()
  await line.close()
  await servers.close()
})

async function load(page: Page): Promise<Page> {
  await page.goto('about:blank')
  await page.goto(line.address)
  await page.evaluate(() => {
    client.setDatabaseAccount(client.db, { uid: 'ada', token: 'ada' })
    client.listenList<Card>(client.db, ['cards'], [], (delivery) => (globalThis.shown = delivery))
  })
  return page
}

function screenOf(page: Page) {
  return page.evaluate(() => {
    const { records = [], fromCache, hasPendingWrites } = globalThis.shown ?? {}
    return { count: records.length, first: records[0], fromCache, hasPendingWrites }
  })
}

function write(page: Page, tag: string): Promise<void> {
  return page.evaluate(
    (tag) =>
      client.updateDocument(client.db, ['cards', 'c0'], { amount: client.increment(1), tags: client.arrayUnion(tag) }),
    tag,
  )
}

function storedLists(page: Page): Promise<number> {
  return page.evaluate(async () => {
    const done = <T>(request: IDBRequest<T>) =>
      new Promise<T>((resolve) => (request.onsuccess = () => resolve(request.result)))
    const copy = await done(indexedDB.open('kelvo:copy:ada'))
    return done(copy.transaction('heads').objectStore('heads').count()).finally(() => copy.close())
  })
}

test('offline writes of two tabs survive a reload and arrive once and in order; only changes come back', async () => {
  const device = await browser.newContext()
  const left = await load(await device.newPage())
  await expect.poll(() => screenOf(left)).toMatchObject({ count: cardCount, fromCache: false })
  await expect.poll(() => storedLists(left)).toBe(1)
  const wholeList = line.bytesFromServer

  line.set('down')
  const right = await load(await device.newPage())
  await write(left, 'one')
  await write(right, 'two')
  await write(left, 'three')
  const written = { amount: 3, tags: ['one', 'two', 'three'] }
  await expect.poll(() => screenOf(right)).toMatchObject({ first: written })

  await Promise.all([load(left), load(right)])
  const waiting = { count: cardCount, first: written, fromCache: true, hasPendingWrites: true }
  await expect.poll(() => screenOf(left)).toMatchObject(waiting)
  expect(await servers.documents.find(['cards', 'c0'])).toMatchObject({ amount: 0 })

  await servers.documents.delete(['cards', 'c7'])
  await servers.documents.update(['cards', 'c0'], { note: 'meanwhile' })
  line.bytesFromServer = 0
  line.set('up')
  const arrived = { ...written, note: 'meanwhile' }
  for (const tab of [left, right]) {
    await expect
      .poll(() => screenOf(tab), { timeout: 40_000 })
      .toMatchObject({ count: cardCount - 1, first: arrived, fromCache: false, hasPendingWrites: false })
  }
  expect(await servers.documents.find(['cards', 'c0'])).toMatchObject(arrived)
  expect(line.bytesFromServer).toBeLessThan(wholeList / 10)
})

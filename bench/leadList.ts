// The client list of an adviser with 10,000 clients, in Chromium on the built app.
import type { Locator, Page } from 'playwright-core'
import { listAnchors } from '@/leads/guideAnchors'
import { startApp, type TestApp } from '../tests/support/startApp'
import { addAdviserWithClients } from './support/addAdviserWithClients'
import { percentile } from './support/percentile'
import type { Figure } from './support/runAll'
import { isListStored, watchList } from './support/watchList'

const clients = 10_000
const rounds = 5
const settlingMs = 2000
const searches = ['kowalska', '601 2', 'anna z']
const note = 'prosi o telefon w maju'

async function timeOpening(page: Page) {
  await page.waitForFunction(() => listTimings.all, null, { polling: 200 })
  const { frame = 0, firstRows = 0, all = 0 } = await page.evaluate(() => listTimings)
  return { frame, firstRows: firstRows - frame, all: all - frame, total: all }
}

/** Types each text and deletes it again, key by key. */
async function timeKeys(field: Locator, texts: string[]) {
  await field.click()
  for (const text of texts) {
    for (const key of [...text, ...Array<string>(text.length).fill('Backspace')]) {
      await field.page().keyboard.press(key, { delay: 100 })
    }
  }
  return field.page().evaluate(() => listTimings.keys.splice(0))
}

async function oneDevice(app: TestApp, person: { email: string }) {
  const watched = { total: clients, allClientsId: listAnchors.allLeads }
  const page = await app.openAs(person, undefined, { prepare: (blank) => blank.addInitScript(watchList, watched) })
  const first = await timeOpening(page)
  while (!(await page.evaluate(isListStored))) await page.waitForTimeout(200)
  await page.reload()
  const again = await timeOpening(page)
  await page.waitForTimeout(settlingMs)
  const searchKeys = await timeKeys(page.getByPlaceholder('Szukaj...'), searches)
  await page.locator('.lead-row strong').first().click()
  await page.locator('article[aria-busy=false]').waitFor()
  const noteKeys = await timeKeys(page.getByRole('textbox', { name: 'Notatka', exact: true }), [note])
  await page.getByRole('button', { name: 'Nowy Klient' }).click()
  const formKeys = await timeKeys(page.getByRole('textbox', { name: 'Imię i Nazwisko' }), [note])
  await page.context().close()
  return { first, again, searchKeys, noteKeys, formKeys }
}

export default async function leadList(): Promise<Figure[]> {
  const app = await startApp()
  const person = await addAdviserWithClients(app, clients)
  const devices: Awaited<ReturnType<typeof oneDevice>>[] = []
  for (let round = 0; round < rounds; round++) devices.push(await oneDevice(app, person))
  await app.close()

  const median = (times: number[]) => `${percentile(times, 0.5).toFixed(0)} ms`
  const opening = (visit: 'first' | 'again') => {
    const of = (moment: 'frame' | 'firstRows' | 'all' | 'total') =>
      median(devices.map((device) => device[visit][moment]))
    return `${of('firstRows')} / ${of('all')}, counted from the signed-in frame, which took ${of('frame')}; ${of('total')} in all`
  }
  const typing = (keys: 'searchKeys' | 'noteKeys' | 'formKeys', until: 'typed' | 'rows') => {
    const times = devices.map((device) => device[keys].map((key) => key[until]).filter((time) => time > 0))
    return `slowest ${median(times.map((own) => Math.max(...own)))}, usual ${median(times.flat())}`
  }

  return [
    { what: '10,000 clients, first open: first rows / all', figure: opening('first'), aim: 'under 300 / 800 ms' },
    { what: 'opened again: first rows / all', figure: opening('again'), aim: 'under 100 / 300 ms' },
    {
      what: 'a key in the search, until it shows',
      figure: typing('searchKeys', 'typed'),
      aim: 'every key under 30 ms',
    },
    { what: 'the same, until changed rows are drawn', figure: typing('searchKeys', 'rows'), aim: 'the next frames' },
    { what: "a key in the open card's note", figure: typing('noteKeys', 'typed'), aim: 'every key under 30 ms' },
    { what: 'a key in the form of a new client', figure: typing('formKeys', 'typed'), aim: 'every key under 30 ms' },
  ]
}

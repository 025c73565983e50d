// An adviser and his assistant hold the same appointment open and save one after the other.
import type { Locator, Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { dataPath, globalCalendarCollection, leadPath } from '@/core/database/paths'
import type { GlobalEvent } from '@/core/records/calendar'
import type { LeadFields } from '@/core/records/lead'
import type { TestPerson } from '@server/testing/startTestServer'
import { addDelegation } from '../support/addDelegation'
import { button, choose, patiently } from '../support/controls'
import { startApp, type TestApp } from '../support/startApp'

const now = new Date('2026-09-14T07:00+02:00')
const term = { date: '2026-09-15', time: '12:00', endTime: '13:00' }

let app: TestApp
let adviser: TestPerson, assistant: TestPerson
beforeAll(async () => {
  app = await startApp()
  const person = (name: string) => app.addPerson(name.toLowerCase(), { name, demoSeeded: true })
  adviser = await person('Adam')
  assistant = await person('Beata')
  for (const guest of ['Celina', 'Daria']) await person(guest)
  await addDelegation(app, adviser, assistant, { calendar: true, clients: true, notes: true, finance: false })
})
afterEach(() => app.closePages())
afterAll(() => app.close())

const day = (page: Page, date: number) => page.getByRole('region', { name: new RegExp(`, ${date} września`) })
const card = (within: Page | Locator, text: string) => within.getByRole('article').filter({ hasText: text })
const text = (window: Locator) => window.getByRole('textbox', { name: /Opis/ })
const entryPath = dataPath(globalCalendarCollection, 'meeting')
const entry = () => app.documents.find<GlobalEvent>(entryPath)

/** Both calendars, with the same entry and the same client's meeting in them. */
async function openBoth() {
  const owner = { user: adviser.email, orgId: 'biuro', createdAt: now.toISOString(), completed: false }
  await app.documents.set(entryPath, { ...term, ...owner, notes: 'Narada', topic: 'Narada', isGlobalEvent: true })
  await app.documents.set(leadPath('sobol'), {
    name: 'Jan Sobol',
    status: 'Umówiony',
    agentUid: adviser.uid,
    agentEmail: adviser.email,
    orgId: 'biuro',
    createdAt: now.toISOString(),
    meetings: [{ ...term, id: 'talk', topic: 'Spotkanie', notes: 'Oferta', user: adviser.email }],
  })
  const [his, hers] = await Promise.all([adviser, assistant].map((person) => app.openAs(person, undefined, { now })))
  await choose(hers, 'Konto, na którym pracujesz', 'W imieniu')
  for (const page of [his, hers]) {
    await page.locator('#calendar').click()
    await card(day(page, 15), 'Narada').waitFor()
  }
  return [his, hers] as const
}

async function open(page: Page, name: string) {
  await card(page, name).getByRole('strong').click()
  const window = page.getByRole('dialog')
  await text(window).waitFor()
  return window
}

async function save(window: Locator) {
  await button(window, 'Zapisz Zmiany').click()
  await window.waitFor({ state: 'detached' })
}

test('guests, hour and text that two people change all stay, and only the same text is asked about', async () => {
  const [his, hers] = await openBoth()
  for (const name of ['Blokada terminów', 'Synchronizacja'])
    expect(await Promise.all([his, hers].map((page) => button(page, name).count()))).toEqual([1, 0])
  const windows = [await open(his, 'Narada'), await open(hers, 'Narada')]
  for (const [n, guest] of ['Celina', 'Daria'].entries()) {
    await button(windows[n], /Zaproś Zespół/).click()
    await windows[n].getByRole('checkbox', { name: new RegExp(guest) }).click()
  }
  await text(windows[0]).fill('Narada o planie')
  await save(windows[0])
  await windows[1].getByRole('textbox', { name: 'Od' }).fill('15:00')
  await save(windows[1])
  expect(await entry()).toMatchObject({
    ...{ date: term.date, time: '15:00', notes: 'Narada o planie' },
    participants: ['celina@kelvo.example', 'daria@kelvo.example'],
  })

  const again = [await open(his, 'Narada'), await open(hers, 'Narada')]
  await text(again[0]).fill('Narada u Adama')
  await save(again[0])
  await text(again[1]).fill('Narada u Beaty')
  await button(again[1], 'Zapisz Zmiany').click()
  const question = hers.getByRole('alertdialog')
  await question.getByText('„Narada u Adama”').waitFor()
  await button(question, 'Anuluj').click()
  expect(await entry()).toMatchObject({ notes: 'Narada u Adama' })
  expect(await text(again[1]).inputValue()).toBe('Narada u Beaty')
})

test("a client's meeting that one has moved to another day is not pulled back by the other's new hour", async () => {
  const [his, hers] = await openBoth()
  const windows = [await open(his, 'Jan Sobol'), await open(hers, 'Jan Sobol')]
  await windows[0].getByRole('textbox', { name: 'Data' }).fill('17.09.2026')
  await save(windows[0])
  await windows[1].getByRole('textbox', { name: 'Od' }).fill('16:00')
  await button(windows[1], 'Zapisz Zmiany').click()
  const question = hers.getByRole('alertdialog')
  await question.getByText('17.09.2026 12:00').waitFor()
  const terms = async () =>
    (await app.documents.find<LeadFields>(leadPath('sobol')))?.meetings?.map(({ date, time }) => `${date} ${time}`)
  expect(await terms()).toEqual(['2026-09-17 12:00'])

  await button(question, /Tak/).click()
  await windows[1].waitFor({ state: 'detached' })
  expect(await terms()).toEqual(['2026-09-15 16:00'])
})

test('a drag without a connection moves nothing that has got another hour meanwhile, and says so', async () => {
  const [his, hers] = await openBoth()
  await hers.context().setOffline(true)
  await card(hers, 'Narada').focus()
  for (const key of ['Space', 'ArrowRight', 'Space']) await hers.keyboard.press(key)
  await card(day(hers, 16), 'Narada').waitFor()

  const window = await open(his, 'Narada')
  await window.getByRole('textbox', { name: 'Od' }).fill('09:00')
  await save(window)
  await hers.context().setOffline(false)
  await hers.getByText('wpis „Narada”. Teraz jest tam: 15.09.2026 09:00.').waitFor()
  await card(day(hers, 15), 'Narada').waitFor()
  await expect.poll(entry, patiently).toMatchObject({ date: '2026-09-15', time: '09:00' })
})

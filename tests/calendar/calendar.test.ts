import type { Locator, Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { where } from '@/core/database/documents'
import { dataPath, globalCalendarCollection, leadPath } from '@/core/database/paths'
import type { GlobalEvent } from '@/core/records/calendar'
import type { LeadFields } from '@/core/records/lead'
import type { AiModel } from '@server/providers/contract'
import { desktop, phone } from '../support/browser'
import { button, field, patiently } from '../support/controls'
import { startApp, type TestApp } from '../support/startApp'

// Early on a Monday: nothing is overdue or about to start.
const now = new Date('2026-09-14T07:00+02:00')
const meeting = { id: 'talk', date: '2026-09-15', time: '12:00', topic: 'Spotkanie', notes: 'Oferta na życie' }

const ai: AiModel = {
  async generate({ contents: [{ text }] }) {
    const event = { action: 'update', targetMeetingId: 'talk', date: '2026-09-17', time: '15:00', topic: 'Spotkanie' }
    return { text: JSON.stringify(text.includes('fakty z życia') ? { facts: [] } : { events: [event] }), sources: [] }
  },
  readImages: async () => '',
}

let app: TestApp
beforeAll(async () => {
  app = await startApp({ providers: { ai } })
})
afterEach(() => app.closePages())
afterAll(() => app.close())

const day = (page: Page, date: number) => page.getByRole('region', { name: new RegExp(`, ${date} września`) })
const card = (within: Page | Locator, text = 'Jan Sobol') => within.getByRole('article').filter({ hasText: text })

async function openCalendar(name: string, device = desktop) {
  const agent = await app.addPerson(name, { demoSeeded: true, hologramGuideOptOut: true })
  const owner = { agentUid: agent.uid, agentEmail: agent.email, orgId: 'biuro', createdAt: new Date().toISOString() }
  await app.documents.set(leadPath(name), {
    name: 'Jan Sobol',
    phone: '601234567',
    status: 'Oddzwonienie',
    meetings: [meeting],
    ...owner,
  })
  const page = await app.openAs(agent, device, { now })
  if (device === phone) await page.getByRole('button', { name: /menu/i }).first().click()
  await page.locator('#calendar').click()
  await card(day(page, 15)).waitFor()

  const terms = async () =>
    (await app.documents.find<LeadFields>(leadPath(name)))?.meetings?.map(({ date, time }) => `${date} ${time}`)
  const entries = async () => {
    const own = await app.documents.list<GlobalEvent>(dataPath(globalCalendarCollection), [
      where('user', '==', agent.email),
    ])
    return own.sort((a, b) => `${a.date}${a.time}`.localeCompare(`${b.date}${b.time}`))
  }
  return { page, terms, entries }
}

async function middleOf(place: Locator) {
  const { x, y, width, height } = (await place.boundingBox())!
  return { x: x + width / 2, y: y + Math.min(height / 2, 24) }
}

async function pressKeys(page: Page, ...keys: string[]) {
  for (const key of keys) await page.keyboard.press(key)
}

test('a meeting is moved with the mouse, then with the keyboard into the next week', async () => {
  const { page, terms } = await openCalendar('anna')
  const [from, to] = [await middleOf(card(page)), await middleOf(day(page, 17))]
  await page.mouse.move(from.x, from.y)
  await page.mouse.down()
  await page.mouse.move(to.x, to.y + 200, { steps: 4 })
  await page.mouse.up()
  await card(day(page, 17)).waitFor()
  expect(await terms()).toEqual(['2026-09-17 12:00'])
  expect(await page.getByRole('dialog').count()).toBe(0)

  await card(page).focus()
  await pressKeys(page, 'Space', 'ArrowRight', 'Escape', 'Space', 'ArrowDown', 'ArrowLeft')
  await page.getByText('Przenieś na: środa, 23 września').waitFor()
  await pressKeys(page, 'Space')
  await card(day(page, 23)).and(page.locator(':focus')).waitFor()
  expect(await terms()).toEqual(['2026-09-23 12:00'])

  await pressKeys(page, 'Enter')
  await page.getByRole('dialog').getByText('Jan Sobol').waitFor()
})

test('the next week begins at its first appointments, however far down he was in this one', async () => {
  const { page } = await openCalendar('zofia')
  const meetings = ['2026-09-15', '2026-09-22'].flatMap((date) =>
    [9, 10, 11, 12, 13, 14].map((hour) => ({ ...meeting, id: `${date} ${hour}`, date, time: `${hour}:00` })),
  )
  await app.documents.update(leadPath('zofia'), { meetings })
  await page.setViewportSize({ width: 1440, height: 400 })
  await card(day(page, 15)).nth(5).scrollIntoViewIfNeeded()
  const scrolled = () => page.locator('main:visible').evaluate((main) => main.scrollTop)
  await expect.poll(scrolled).toBeGreaterThan(0)
  await button(page, 'Następny tydzień').click()
  await card(day(page, 22)).first().waitFor()
  expect(await scrolled()).toBe(0)
})

test('back from a client, the keyboard goes on from his appointment', async () => {
  const { page } = await openCalendar('olga')
  await card(page).press('Enter')
  await button(page, 'Przejdź do profilu klienta').click()
  await page.locator('article[aria-busy=false]').waitFor()
  await page.keyboard.press('Escape')
  await card(day(page, 15)).and(page.locator(':focus')).waitFor()
})

test('on a phone a resting finger lifts the meeting and carries it to another day', async () => {
  const { page, terms } = await openCalendar('basia', phone)
  await card(page).tap({ trial: true })
  const screen = await page.context().newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    screen.send('Input.dispatchTouchEvent', { type, touchPoints })

  await touch('touchStart', await middleOf(card(page)))
  await page.getByText('Przenieś na: wtorek').waitFor()
  await touch('touchMove', await middleOf(day(page, 18)))
  await page.getByText('Przenieś na: piątek').waitFor()
  await touch('touchEnd')
  await expect.poll(terms, patiently).toEqual(['2026-09-18 12:00'])
})

test("a phone's keyboard covers no field that was tapped", async () => {
  const { page } = await openCalendar('iza', phone)
  await button(day(page, 15), 'Dodaj wpis').tap()
  const description = page.getByRole('textbox', { name: /Opis/ })
  await description.tap()
  await description.evaluate((field) => field.scrollIntoView({ block: 'end' }))
  await page.setViewportSize({ width: 390, height: 440 })
  const isAboveFoot = (field: Element) => {
    const foot = field.closest('[role=dialog]')!.querySelector('footer')!.getBoundingClientRect()
    return foot.bottom <= innerHeight && field.getBoundingClientRect().bottom <= foot.top
  }
  await expect.poll(() => description.evaluate(isAboveFoot)).toBe(true)
})

test('without a connection a meeting stays, and the move says why', async () => {
  const { page, terms } = await openCalendar('celina')
  await page.context().setOffline(true)
  await card(page).focus()
  await pressKeys(page, 'Space', 'ArrowRight', 'Space')
  await page.getByText('Do tej czynności potrzebne jest połączenie z internetem').waitFor()
  await card(day(page, 15)).waitFor()
  expect(await terms()).toEqual(['2026-09-15 12:00'])
})

test('a weekly entry stands in every week, and hides with the private ones', async () => {
  const { page, entries } = await openCalendar('dorota')
  await button(day(page, 16), 'Dodaj wpis').click()
  await page.getByRole('textbox', { name: /Opis/ }).fill('Basen')
  await page.getByRole('combobox', { name: 'Powtarzaj zadanie' }).click()
  await page.getByRole('option', { name: /Co tydzień/ }).click()
  await button(page, 'Dodaj do grafiku').click()
  await expect.poll(entries, patiently).toHaveLength(12)

  await button(page, 'Mies').click()
  await card(day(page, 30), '10:00').waitFor()
  await day(page, 23).click()
  await card(day(page, 23), 'Basen').waitFor()
  expect(await button(page, 'Dzień').getAttribute('aria-pressed')).toBe('true')
  await button(page, 'Ukryj prywatne').click()
  await card(page, 'Basen').waitFor({ state: 'detached' })
})

test('an hour typed short is asked about on Escape, and booked by one press though the warning moves the button', async () => {
  const { page, entries } = await openCalendar('gosia')
  const [from, description] = [field(page, 'Od'), page.getByRole('textbox', { name: /Opis/ })]
  await button(day(page, 15), 'Dodaj wpis').click()
  await from.click()
  await page.keyboard.type('12')
  await pressKeys(page, 'Escape')
  await button(page, 'Wróć do edycji').click()
  await page.getByText('Konflikt terminów').waitFor()

  await from.click()
  await page.keyboard.type('1545')
  await page.getByText('Konflikt terminów').waitFor({ state: 'detached' })
  await field(page, 'Data').click()
  await field(page, 'Data').dragTo(description)
  expect(await description.inputValue()).toBe('')

  await description.fill('Basen')
  await from.click()
  await page.keyboard.type('12')
  const { x, y } = await middleOf(button(page, 'Dodaj do grafiku'))
  await page.mouse.click(x, y, { delay: 200 })
  await expect.poll(entries, patiently).toMatchObject([{ date: '2026-09-15', time: '12:00', notes: 'Basen' }])
})

test.each([
  ['Zamień istniejący', 'replacer', ['2026-09-17 15:00']],
  ['Dodaj jako drugi', 'adder', ['2026-09-15 12:00', '2026-09-17 15:00']],
  ['Anuluj wszystko', 'keeper', ['2026-09-15 12:00']],
])('a note that collides with a meeting asks first: "%s"', async (answer, name, expected) => {
  const { page, terms } = await openCalendar(name)
  await card(page).getByRole('strong').click()
  await page
    .getByRole('dialog')
    .getByRole('button', { name: /profil/i })
    .click()
  await page.getByPlaceholder('Napisz lub nagraj notatkę...').fill('klient woli czwartek o piętnastej')
  await page.getByRole('button', { name: 'Zapisz notatkę' }).last().click()
  await button(page, answer).waitFor()
  expect(await terms()).toEqual([`${meeting.date} ${meeting.time}`])

  await button(page, answer).click()
  await page.locator('#calendar').click()
  const cardsOf = async (date: number) =>
    (await card(day(page, date)).allTextContents()).map((time) => `2026-09-${date} ${time.slice(0, 5)}`)
  await expect.poll(async () => [...(await cardsOf(15)), ...(await cardsOf(17))], patiently).toEqual(expected)
  expect(await terms()).toEqual(expected)
})

test('the planner splits a task around a meeting, and books the calls', async () => {
  const { page, entries } = await openCalendar('ewa')
  await button(page, 'Smart Planer').click()
  await page.getByRole('textbox', { name: 'Nazwa zadania' }).fill('Szkolenie OWU')
  await page.getByLabel('Ile godzin łącznie').fill('5')
  await page.getByRole('textbox', { name: 'Termin (deadline)' }).fill('15.09.2026')
  await button(page, 'Zaproponuj terminy').click()
  await page.getByText('Nie zmieszczono 1 h').waitFor()
  await button(page, 'Wstaw do kalendarza').click()
  await page.getByRole('dialog').waitFor({ state: 'detached' })

  await button(page, 'Smart Planer').click()
  await page.getByRole('tab', { name: 'Wypełnij wolny czas' }).click()
  await button(page, 'Wstaw sesję telefoniczną').click()
  await card(day(page, 14), '• Jan Sobol – 601234567').waitFor()
  await expect.poll(entries, patiently).toMatchObject([
    { date: '2026-09-14', time: '09:00', endTime: '17:00', topic: 'Sesja telefoniczna – oddzwonienia' },
    { date: '2026-09-15', time: '09:00', endTime: '11:00', topic: 'Zadanie: Szkolenie OWU (cz. 1/2)' },
    { date: '2026-09-15', time: '13:00', endTime: '15:00', topic: 'Zadanie: Szkolenie OWU (cz. 2/2)' },
  ])
})

test('the sync window gives a link that names clients only after a question', async () => {
  const { page } = await openCalendar('fela')
  await app.documents.update(leadPath('fela'), { meetings: [{ ...meeting, date: '2099-01-05' }] })
  await page.goto('/?kalendarzGoogle=anulowano')
  await page.getByText('Łączenie zostało przerwane').waitFor()
  await button(page, 'Utwórz link do kalendarza').click()
  const link = await page.getByRole('textbox', { name: 'Link do subskrypcji' }).inputValue()
  const feed = async () => (await fetch(link)).text()
  expect(await feed()).toContain('SUMMARY:Spotkanie\r\n')

  await page.getByRole('radio', { name: /Pełne szczegóły/ }).click()
  await page.getByRole('alertdialog').getByRole('button', { name: /Tak/ }).click()
  await expect.poll(feed, patiently).toContain('SUMMARY:Spotkanie: Jan Sobol')
})

import type { Page } from 'playwright-core'
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { ServerTime, serverTime, where } from '@/core/database/documents'
import {
  announcementsCollection,
  dataPath,
  leadsCollection,
  organizationPath,
  supportAccessCollection,
} from '@/core/database/paths'
import { describeAccount } from '@server/accounts/sessions'
import { desktop, phone } from '../support/browser'
import { signedInStorage } from '../support/signedInStorage'
import { startApp, type TestApp } from '../support/startApp'

let app: TestApp

beforeAll(async () => {
  app = await startApp({ demo: 10 })
})
afterEach(() => app.closePages())
afterAll(() => app.close())

const menuOf = (page: Page) => page.getByRole('navigation', { name: 'Menu główne' })
const entry = (page: Page, name: string) => menuOf(page).getByRole('button', { name, exact: true })
const focusedText = (page: Page) => page.evaluate(() => document.activeElement?.textContent)

test('the menu works by keyboard, folds, and is as it was left after a reload', async () => {
  const page = await app.openAs('manager')
  await entry(page, 'Twój Zespół').press('Enter')
  await page.locator('#user_management[aria-current=page]').waitFor()

  await entry(page, 'Zwiń menu').press('Enter')
  await page.reload()
  await entry(page, 'Rozwiń menu').waitFor()
  await entry(page, 'Wyloguj się').hover()
  await page.getByText('Wyloguj się').waitFor()

  await entry(page, 'Ustawienia i pomoc').press('Enter')
  await entry(page, 'Zwiń menu').waitFor()
  await page.keyboard.press('ArrowDown')
  expect(await focusedText(page)).toBe('Ustawienia')
  await page.keyboard.press('Enter')
  await page.locator('#settings[aria-current=page]').waitFor()
})

test('on a phone the menu is a drawer, and the manager picks an agent in the header', async () => {
  const page = await app.openAs('manager', phone)
  const opener = page.getByRole('button', { name: 'Menu główne' })
  await opener.tap()
  await entry(page, 'Manager').tap()
  await page.touchscreen.tap(350, 400)
  await menuOf(page).waitFor({ state: 'detached' })

  await page.getByRole('button', { name: 'Podgląd Agenta: Całe Biuro' }).tap()
  const agent = page.getByRole('menuitemcheckbox').last()
  const name = await agent.innerText()
  await agent.tap()
  await page.getByRole('button', { name: `Podgląd Agenta: ${name}` }).waitFor()

  await opener.tap()
  await entry(page, 'Twój Zespół').tap()
  await menuOf(page).waitFor({ state: 'detached' })
})

test('another language reaches all that is open, and takes nothing that was typed', async () => {
  const page = await app.openAs('agent')
  async function switchTo(language: string) {
    await page.getByRole('button', { name: /^(Polski|English)$/ }).click()
    await page.getByRole('menuitemradio', { name: language }).click()
  }
  await page.getByRole('button', { name: /^Twój tydzień/ }).click()
  await page.getByText('Tak sobie').waitFor()
  await switchTo('English')
  await page.getByText('So-so').click()
  await page.getByLabel('What is in your way?').fill('Flota')
  await switchTo('Polski')
  await page.getByText('Jak minął Ci tydzień').waitFor()
  expect(await page.getByLabel('Co Cię blokuje?').inputValue()).toBe('Flota')

  await page.locator('#lead_market').click()
  await page.getByRole('button', { name: 'WYJDŹ BEZ ZAPISYWANIA' }).click()
  await page.getByText('Formularz internetowy').first().waitFor()
  await switchTo('English')
  await page.getByText('Online form').first().waitFor()
  expect(await page.getByText('Formularz internetowy').count()).toBe(0)
  await switchTo('Polski')
})

test('announcements are read one by one in the banner, or all at once under the bell', async () => {
  const pathOf = (title: string) => dataPath(announcementsCollection, title)
  const announce = (title: string, active = true) =>
    app.documents.set(pathOf(title), { title, body: 'Treść', type: 'info', active, createdAt: serverTime() })
  await announce('Starszy')
  await announce('Wycofany', false)
  await announce('Nowszy')
  const page = await app.openAs('agent')
  const banner = (name: string) => page.getByRole('status', { name })
  const centre = page.getByRole('dialog', { name: 'Centrum Wydarzeń' })

  await banner('Nowszy').getByRole('button', { name: 'Oznacz jako przeczytane' }).click()
  await entry(page, 'Centrum Wydarzeń 1').click()
  expect(await banner('Starszy').count()).toBe(0)
  expect(await centre.getByRole('heading', { level: 4 }).allInnerTexts()).toEqual(['Nowszy', 'Starszy'])
  await page.mouse.click(1430, 5)
  await centre.waitFor({ state: 'detached' })

  await announce('Pomyłka')
  await banner('Pomyłka').waitFor()
  await announce('Pomyłka', false)
  await banner('Starszy').waitFor()

  await page.reload()
  await banner('Starszy').waitFor()
  await entry(page, 'Centrum Wydarzeń 1').press('Enter')
  await centre.press('Escape')
  await entry(page, 'Centrum Wydarzeń').and(page.locator(':focus')).waitFor()
  expect(await banner('Starszy').count()).toBe(0)

  await Promise.all(['Starszy', 'Nowszy'].map((title) => announce(title, false)))
})

test('a new version can be put off until the next one comes', async () => {
  let version = '99.0.0'
  const prepare = (page: Page) => page.route('**/version.json*', (route) => route.fulfill({ json: { version } }))
  const page = await app.openAs('agent', desktop, { prepare })
  const banner = page.getByRole('status', { name: 'Jest nowa wersja KELVO' })

  await banner.getByRole('button', { name: 'Później' }).click()
  await banner.waitFor({ state: 'detached' })
  version = '99.1.0'
  await page.evaluate(() => window.dispatchEvent(new Event('online')))
  await banner.getByText('99.1.0').waitFor()
  await Promise.all([page.waitForEvent('load'), banner.getByRole('button', { name: 'Odśwież' }).click()])
})

test('a new account gets its sample clients once, also when it starts on two devices', async () => {
  const person = await app.addPerson('Novice', { createdAt: '2026-07-07T00:00:00.000Z' })
  const pages = await Promise.all([app.openAs(person), app.openAs(person)])

  await Promise.any(pages.map((page) => page.getByText('Wgraliśmy dla Ciebie klientów szkoleniowych').waitFor()))
  await Promise.all(pages.map((page) => page.reload().then(() => menuOf(page).waitFor())))

  const leads = await app.documents.list([leadsCollection], [where('agentUid', '==', person.uid)])
  expect(leads).toMatchObject(Array.from({ length: 4 }, () => ({ isDemo: true })))
})

test('an office that demands a second factor lets its people only into the settings', async () => {
  await app.documents.set(organizationPath('strict'), { name: 'Strict', require2FA: true })
  const page = await app.openAs(await app.addPerson('Unguarded', { orgId: 'strict' }))
  const demand = page.getByRole('alertdialog', { name: 'Wymagana weryfikacja dwuetapowa' })

  await demand.press('Escape')
  await demand.getByRole('button', { name: 'Przejdź do Ustawień' }).click()
  await demand.waitFor({ state: 'detached' })
  await page.locator('#settings[aria-current=page]').waitFor()
  await page.locator('#ustawienia-2fa:focus').waitFor()
})

/** The owner's page inside the agent's account. */
async function supportVisit() {
  const [uid, ownerUid] = await Promise.all([app.uidOf('agent'), app.uidOf('owner')])
  const expiresAt = new ServerTime(Date.now() + 300_000)
  await app.documents.set([supportAccessCollection, uid], { uid, grantedAt: serverTime(), expiresAt })
  const token = await app.accounts.openSession(ownerUid)
  await app.call({ uid: ownerUid, email: '', token }, 'startSupportSession', { targetUid: uid })

  const describe = () => describeAccount(app.accounts.context, token)
  const storage = signedInStorage({ token, account: await describe() })
  const page = await app.open(desktop, { storage, prepare: (blank) => blank.clock.install() })
  await page.getByText(/Zgoda agenta — zostało 0[34]:\d\d/).waitFor()
  await menuOf(page).getByText('Joanna Malinowska').waitFor()
  return { page, describe }
}

test.each([
  ['its button', (page: Page) => page.getByRole('button', { name: 'Wyjdź' }).click()],
  [
    'the end of the consent',
    async (page: Page) => {
      await page.clock.fastForward('05:00')
      await page.getByText('Minęło 5 minut zgody agenta').waitFor()
    },
  ],
])('the support bar ends the visit by %s', async (_way, end) => {
  const { page, describe } = await supportVisit()
  await Promise.all([page.waitForEvent('load'), end(page)])

  await menuOf(page).waitFor()
  expect(await page.getByRole('timer').count()).toBe(0)
  expect((await describe()).visit).toBeNull()
})

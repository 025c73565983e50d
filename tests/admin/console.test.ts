/*
 * Drives the running app through its pages as owner, manager and agent, to check the owner's
 * console and the office panel. Both tests share one app, started once with demo data, and the
 * pages are closed after each test. Consent is written straight to app.documents, which lets the
 * test choose exactly when it ends. The first test is one long path, and its order matters: entry
 * is tried before any consent has been written, and the account must be restored before it is
 * visited.
 */
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { ServerTime } from '@/core/database/documents'
import { organizationPath, userPath } from '@/core/database/paths'
import { phone } from '../support/browser'
import { button } from '../support/controls'
import { mainMenu } from '../support/frontDoor'
import { startApp, type TestApp } from '../support/startApp'

let app: TestApp

beforeAll(async () => {
  app = await startApp({ demo: 12 })
})
afterEach(() => app.closePages())
afterAll(() => app.close())

test('the owner enters an account with consent until its time ends, suspends it, and tells everybody something', async () => {
  const manager = await app.uidOf('manager')
  const page = await app.openAs('owner')
  await mainMenu(page).locator('#super_admin_dashboard').or(mainMenu(page).getByText('Konsola')).first().click()
  await page.getByRole('heading', { name: 'Konta' }).waitFor()
  await page.getByPlaceholder('Imię, adres, telefon albo biuro').fill('marta')
  // Polled, because the table narrows only once the typed text has taken effect.
  await expect.poll(() => page.getByRole('row').count()).toBe(2)
  // This account is created while the console is already open and belongs to another office, so
  // the search has to find someone who wasn't there when the page loaded.
  await app.addPerson('zofia', { name: 'Zofia Obca', orgId: 'inne-biuro' })
  await page.getByPlaceholder('Imię, adres, telefon albo biuro').fill('obca')
  await page.getByRole('row', { name: /Zofia Obca/ }).waitFor()
  await page.getByPlaceholder('Imię, adres, telefon albo biuro').fill('marta')

  // Without consent nobody gets in.
  const row = page.getByRole('row', { name: /Marta/ })
  // `row` is a locator and is looked up anew at each use, so it still works after the list has
  // been filtered again or the console reopened.
  await row.getByRole('button').last().click()
  await page.getByRole('menuitem', { name: 'Wejdź na konto' }).click()
  await page
    .getByText(/nie wpuści|zgod/i)
    .first()
    .waitFor()

  await row.getByRole('button').last().click()
  await page.getByRole('menuitem', { name: 'Zawieś' }).click()
  // Suspending has to be confirmed in a dialog; restoring, a few lines down, does not.
  await page.getByRole('alertdialog').getByRole('button').first().click()
  // The stored document is checked and not just the screen, and polled because the write may
  // finish after the click returns.
  await expect.poll(() => app.documents.find(userPath(manager))).toMatchObject({ isBlocked: true })
  await row.getByRole('button').last().click()
  await page.getByRole('menuitem', { name: 'Przywróć' }).click()
  await expect.poll(() => app.documents.find(userPath(manager))).toMatchObject({ isBlocked: false })

  await page.getByRole('tab', { name: 'Ogłoszenia' }).click()
  await page.getByLabel('Tytuł').fill('Przerwa w nocy')
  await page.getByLabel('Treść').fill('Od północy do pierwszej.')
  await button(page, 'Opublikuj').click()
  const agent = await app.openAs('agent')
  await agent.getByText('Od północy do pierwszej.').first().waitFor()

  await page.getByRole('tab', { name: 'Konta' }).click()
  await page.getByPlaceholder('Imię, adres, telefon albo biuro').fill('marta')
  // Forty seconds have to cover writing the consent, opening the menu and seeing the visit begin,
  // and are still short enough to wait out.
  const until = Date.now() + 40_000
  const consent = { grantedAt: new ServerTime(Date.now()), expiresAt: new ServerTime(until) }
  await app.documents.set(['support_access', manager], consent)
  await row.getByRole('button').last().click()
  await page.getByRole('menuitem', { name: 'Wejdź na konto' }).click()
  const visit = page.getByText(/Zgoda agenta — zostało/)
  await visit.waitFor()
  // The limit of 90 seconds is well past the end of the consent. The check that follows fails if
  // the visit closed more than two seconds early.
  await visit.waitFor({ state: 'hidden', timeout: 90_000 })
  // The server ends it to the second; the page counts whole ones.
  expect(Date.now()).toBeGreaterThan(until - 2000)

  // Taken back before its time, the consent ends the visit too.
  await app.documents.set(['support_access', manager], {
    grantedAt: new ServerTime(Date.now()),
    expiresAt: new ServerTime(Date.now() + 240_000),
  })
  // The first visit is over, so the console is opened again from the menu and the search typed
  // afresh.
  await mainMenu(page).locator('#super_admin_dashboard').click()
  await page.getByPlaceholder('Imię, adres, telefon albo biuro').fill('marta')
  await row.getByRole('button').last().click()
  await page.getByRole('menuitem', { name: 'Wejdź na konto' }).click()
  await visit.waitFor()
  // About four minutes of consent are left at this point, so the visit can't end by running out of
  // time; deleting the document has to end it.
  await app.documents.delete(['support_access', manager])
  await page.getByText('Agent zamknął dostęp. Wychodzę z jego konta.').waitFor()
  await visit.waitFor({ state: 'hidden' })
})

test("a manager reads his office's panel, also on a phone, and an agent cannot open it", async () => {
  // Manager and agent open the same link on the same kind of device, so the difference in what
  // they see comes from the account.
  const link = { path: '/?pushType=OPEN_LOGS' }
  const page = await app.openAs('manager', phone, link)
  await page.getByRole('heading', { name: 'Panel administratora' }).waitFor()
  // `count()` doesn't wait, so a zero means something only once the page has been drawn. That is
  // why the heading is awaited first here, and the main area for the agent below.
  expect(await button(page, 'Pobierz kopię').count()).toBe(0)
  const agent = await app.openAs('agent', phone, link)
  await agent.getByRole('main').waitFor()
  expect(await agent.getByRole('heading', { name: 'Panel administratora' }).count()).toBe(0)
  expect(await app.documents.find(organizationPath('biuro-lipowa'))).not.toBeNull()
})

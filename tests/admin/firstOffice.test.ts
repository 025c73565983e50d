/*
 * Walks through the first use of an app started without demo data: the owner founds an office with
 * its manager, visits her account under her consent, suspends and restores it, and publishes an
 * announcement that she then reads. It is a single test because the later steps need the manager
 * created at its start. The work is done by clicks, while app.documents confirms what was stored
 * and brings the end of the consent closer.
 */
import { afterAll, afterEach, beforeAll, expect, test } from 'vitest'
import { ServerTime, where } from '@/core/database/documents'
import { dataPath, organizationPath, userPath, usersCollection } from '@/core/database/paths'
import { button, patiently } from '../support/controls'
import { mainMenu, openSecuritySettings } from '../support/frontDoor'
import { startApp, type TestApp } from '../support/startApp'

let app: TestApp

beforeAll(async () => {
  app = await startApp()
  await app.addPerson('owner', { role: 'Administrator Systemu', orgId: 'kelvo-main' })
  // As his first change of a setting leaves it: an office without a name.
  await app.documents.set(organizationPath('kelvo-main'), { aiEnabled: true })
})
afterEach(() => app.closePages())
afterAll(() => app.close())

test('on a fresh installation the owner founds an office and looks after its manager', async () => {
  const page = await app.openAs('owner')
  page.setDefaultTimeout(15_000)
  await mainMenu(page).getByRole('button', { name: 'Twój Zespół' }).click()
  await page.getByRole('radio', { name: /Nowe Biuro/ }).check()
  await page.getByLabel('Nazwa Nowej Firmy').fill('Polisa Plus')
  await page
    .getByLabel(/Imię i nazwisko/i)
    .first()
    .fill('Ewa Szefowa')
  await page.getByLabel('(Login)').fill('ewa@kelvo.example')
  await page.getByLabel('Hasło Startowe').fill('Startowe-haslo-77!')
  await page.getByLabel('Potwierdź Hasło').fill('Startowe-haslo-77!')
  await page.getByLabel('Potwierdź Hasło').press('Enter')
  // A function, because the query has to run afresh at each poll and once more to read the id.
  const found = () => app.documents.list(dataPath(usersCollection), [where('email', '==', 'ewa@kelvo.example')])
  await expect.poll(async () => (await found()).length, patiently).toBe(1)
  // The test doesn't choose her id, so it is looked up by e-mail. The poll above has made sure
  // that there is exactly one match to take apart.
  const [{ id: uid }] = await found()

  await mainMenu(page).locator('#super_admin_dashboard').click()
  await page.getByRole('tab', { name: 'Biura' }).click()
  await page.getByRole('row', { name: /Polisa Plus/ }).waitFor()

  // She lets support in, and the time of her consent ends.
  const manager = await app.openAs('ewa')
  await openSecuritySettings(manager)
  await button(manager, /Wpuść pomoc/i).click()
  // Her click must have stored the consent before the next step can change when it ends.
  await expect.poll(() => app.documents.find(['support_access', uid]), patiently).not.toBeNull()
  // Moves only the end of the consent, to 25 seconds from now, so that the test can watch it run
  // out. The visit has to begin within that time, and the 60 seconds allowed below for its end
  // leave room to spare.
  await app.documents.update(['support_access', uid], { expiresAt: new ServerTime(Date.now() + 25_000) })
  // Here the visit starts from the last button in the office's row, not from the menu of an
  // account.
  await page
    .getByRole('row', { name: /Polisa Plus/ })
    .getByRole('button')
    .last()
    .click()
  const visit = page.getByText(/Zgoda agenta — zostało/)
  await visit.waitFor()
  await visit.waitFor({ state: 'hidden', timeout: 60_000 })

  await mainMenu(page).locator('#super_admin_dashboard').click()
  await page.getByPlaceholder('Imię, adres, telefon albo biuro').fill('ewa')
  const row = page.getByRole('row', { name: /Ewa Szefowa/ })
  // The order matters, since an account can be restored only after it was suspended. `isBlocked`
  // does two jobs: it is the value expected in the document, and it tells whether a dialog has to
  // be confirmed, which only suspending asks for.
  for (const [action, isBlocked] of [
    ['Zawieś', true],
    ['Przywróć', false],
  ] as const) {
    await row.getByRole('button').last().click()
    await page.getByRole('menuitem', { name: action }).click()
    if (isBlocked) await page.getByRole('alertdialog').getByRole('button').first().click()
    await expect.poll(() => app.documents.find(userPath(uid)), patiently).toMatchObject({ isBlocked })
  }

  await page.getByRole('tab', { name: 'Ogłoszenia' }).click()
  await page.getByLabel('Tytuł').fill('Przerwa w nocy')
  await page.getByLabel('Treść').fill('Od północy do pierwszej.')
  await button(page, 'Opublikuj').click()
  // A new page for the manager, opened after the announcement was published, so it has to be there
  // for someone who arrives later.
  const again = await app.openAs('ewa')
  // While the guide is open, the bell tells of it.
  await button(again, 'Centrum Wydarzeń 1').click()
  await again.getByText('Od północy do pierwszej.').first().waitFor()
})

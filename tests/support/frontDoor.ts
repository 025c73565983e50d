// What a person does at the sign-in screen and the lock.
import type { Page } from 'playwright-core'
import { button } from './controls'
import type { TestApp } from './startApp'

export const mainMenu = (page: Page) => page.getByRole('navigation', { name: 'Menu główne' })

export async function sendPassword(page: Page, email: string, password: string): Promise<void> {
  await page.getByPlaceholder('Adres e-mail').fill(email)
  await page.getByPlaceholder('Hasło', { exact: true }).fill(password)
  await page.keyboard.press('Enter')
}

export async function openSecuritySettings(page: Page): Promise<void> {
  const group = button(page, 'Ustawienia i pomoc')
  if ((await group.getAttribute('aria-expanded')) === 'false') await group.click()
  await button(page, 'Ustawienia').click()
  await page.getByRole('tab', { name: 'Bezpieczeństwo' }).click()
}

/** For steps that end in a reload: what shows just before it must not be taken for the next screen. */
export async function untilReloaded(page: Page, step: () => Promise<unknown>): Promise<void> {
  await Promise.all([page.waitForEvent('load'), step()])
}

/** What of the database lies in this browser. */
export const copiesOn = async (page: Page) =>
  (await page.evaluate(() => indexedDB.databases())).filter(({ name }) => name?.includes('copy'))

/** The link of the newest account mail to this address. */
export async function mailedLink(app: TestApp, email: string): Promise<string> {
  const mail = (await app.outbox()).find(({ to }) => to === email)
  return /href="([^"]+)"/.exec(mail!.text)![1]
}

/** Needs `page.clock.install()` before the page loads. Resolves when the pad takes digits. */
export async function leaveUntilLocked(page: Page): Promise<void> {
  await page.clock.fastForward('31:00')
  await page.locator('dialog [aria-busy="false"]').waitFor()
}

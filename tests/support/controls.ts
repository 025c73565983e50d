import type { Locator, Page } from 'playwright-core'

/** For `expect.poll` on a loaded machine. */
export const patiently = { timeout: 20_000 }

export const button = (within: Page | Locator, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true })
export const field = (within: Page | Locator, name: string) => within.getByRole('textbox', { name, exact: true })

/** Picks an option of a Select or a Combobox. */
export async function choose(page: Page, label: string, option: string): Promise<void> {
  await page.getByRole('combobox', { name: label }).click()
  await page.getByRole('option', { name: option }).click()
}

import { readFileSync } from 'node:fs'
import { createRequire } from 'node:module'
import type { AxeResults } from 'axe-core'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { readCatalogue } from '../../scripts/catalogueFiles'
import { desktop } from '../support/browser'
import { startApp, type TestApp } from '../support/startApp'

const axe = readFileSync(createRequire(import.meta.url).resolve('axe-core/axe.min.js'), 'utf8')
const phoneSize = { width: 390, height: 844 }
const textKeys = Object.keys(readCatalogue('pl'))

let app: TestApp
beforeAll(async () => {
  app = await startApp({ demo: 40 })
})
afterAll(() => app.close())

/** Places that another person has seen already are not judged once more for how they are built. */
const judged = new Set<string>()

/** Nothing loads any more, and nothing is still fading in. */
const isSettled = () =>
  !document.querySelector('#root [aria-busy=true], #root .animate-appear-late') &&
  document.getAnimations().every((animation) => {
    return animation.playState !== 'running' || animation.effect?.getTiming().iterations === Infinity
  })

async function settle(page: Page) {
  await page.waitForTimeout(150)
  await page.waitForFunction(isSettled, null, { timeout: 15_000 }).catch(() => {})
}

async function faultsOf(page: Page, place: string): Promise<string[]> {
  const { text, overhang } = await page.evaluate(() => ({
    text: document.body.innerText,
    overhang: document.scrollingElement!.scrollWidth - innerWidth,
  }))
  const rawKeys = text.match(/\b[a-z]\w*(\.\w+)+\b/g)?.filter((word) => textKeys.includes(word)) ?? []
  const faults = rawKeys.map((key) => `${place}: shows the key ${key}`)
  if (overhang > 1) faults.push(`${place}: scrolls sideways by ${overhang} px`)
  if (judged.has(place)) return faults
  judged.add(place)
  const { violations } = await page.evaluate(() =>
    (window as unknown as { axe: { run(options: object): Promise<AxeResults> } }).axe.run({ resultTypes: [] }),
  )
  const serious = violations.filter(({ impact }) => impact === 'serious' || impact === 'critical')
  return [
    ...faults,
    ...serious.map(
      ({ id, nodes }) =>
        `${place}: ${id} (${nodes.length}) at ${nodes[0].target.join(' ')} ${nodes[0].html.slice(0, 120)}`,
    ),
  ]
}

/** At a desk and, with the same page made narrow, on a phone. */
async function look(page: Page, place: string): Promise<string[]> {
  await settle(page)
  const atDesk = await faultsOf(page, place)
  await page.setViewportSize(phoneSize)
  await settle(page)
  const onPhone = await faultsOf(page, `${place}, 390 px`)
  await page.setViewportSize(desktop.viewport!)
  return [...atDesk, ...onPhone]
}

async function openGroups(page: Page) {
  const folded = page.getByRole('navigation').first().locator('button[aria-expanded=false]:not([aria-haspopup])')
  for (let left = await folded.count(); left > 0; left--) await folded.first().click()
}

/** Views that other screens lead to. */
const furtherViews: Record<string, string[]> = {
  list: ['[aria-label="Lejek sprzedaży"]', '#guide-nowy-klient'],
  notes: ['#guide-tablica-zespolu'],
  lead_market: ['button:has-text("Reklamacje i ogłoszenia")'],
}

const people = ['agent', 'assistant', 'manager', 'director', 'owner']
const patience = 900_000

test.concurrent.each(people)('%s finds every view in order', { timeout: patience }, async (person) => {
  const page = await app.openAs(person, desktop, { prepare: (page) => page.addInitScript({ content: axe }) })
  await page.getByRole('navigation').first().waitFor()
  await openGroups(page)
  const views = await page
    .getByRole('navigation')
    .first()
    .locator('button[id]:not([id^=guide], [id^=menu-], [id^=base-ui])')
    .evaluateAll((buttons) => buttons.map(({ id }) => id))
  expect(views.length).toBeGreaterThan(8)
  // The console has no menu to go on from.
  views.sort((a, b) => Number(a === 'super_admin_dashboard') - Number(b === 'super_admin_dashboard'))

  const faults: string[] = []
  for (const view of views) {
    await openGroups(page)
    await page.locator(`#${view}`).click()
    faults.push(...(await look(page, view)))
    const tabs = page.locator('main').getByRole('tab')
    for (let index = 0; index < (await tabs.count()); index++) {
      const tab = tabs.nth(index)
      if ((await tab.getAttribute('aria-selected')) === 'true' || (await tab.isDisabled())) continue
      const name = (await tab.innerText()).replace(/\s*\d*$/, '')
      await tab.click()
      faults.push(...(await look(page, `${view} / ${name}`)))
    }
    for (const door of furtherViews[view] ?? []) {
      await page.locator(`#${view}`).click()
      await page.locator('main').locator(door).click()
      faults.push(...(await look(page, `${view} ${door}`)))
    }
  }
  expect(faults.join('\n')).toBe('')
})

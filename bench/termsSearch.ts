// The analyser's search in a library of 200 products, all ten of an insurer at once, in Chromium on the built app.
import type { Page } from 'playwright-core'
import { startApp } from '../tests/support/startApp'
import { percentile } from './support/percentile'
import type { Figure } from './support/runAll'
import { addSampleTerms } from './support/sampleTerms'

const insurers = 20
const productsOfEach = 10
const pages = 40
const rounds = 9

/** Runs in the page: notes how long it takes from the press until the question goes to the model. */
function watchQuestion(): void {
  const { fetch } = globalThis
  let pressedAt = 0
  addEventListener('click', ({ timeStamp }) => (pressedAt = timeStamp), { capture: true })
  globalThis.fetch = (address, options) => {
    if (String(address).includes('askKelvoAI'))
      Object.assign(globalThis, { searchedFor: performance.now() - pressedAt })
    return fetch(address, options)
  }
}

/** In milliseconds. No insurer is asked about twice, as the screen keeps what it has read. */
async function timeSearch(page: Page, insurer: string): Promise<number> {
  await page.getByRole('combobox', { name: 'Towarzystwo' }).first().click()
  await page.getByRole('option', { name: insurer, exact: true }).click()
  await page.locator('#guide-owu-pytanie').fill('Jaka jest karencja na nowotwór?')
  await page.waitForTimeout(1000)
  await page.getByRole('button', { name: 'URUCHOM ANALIZĘ' }).first().click()
  await page.getByText('Raport Ekspercki').waitFor()
  return page.evaluate(() => (globalThis as unknown as { searchedFor: number }).searchedFor)
}

async function openAnalyser(productCount: readonly [insurers: number, products: number, pages: number]) {
  const ai = { generate: async () => ({ text: '{"answer":"24 miesiące"}', sources: [] }), readImages: async () => '' }
  const app = await startApp({ providers: { ai } })
  await addSampleTerms(app, ...productCount)
  const person = await app.addPerson('adviser', { demoSeeded: true })
  const page = await app.openAs(person, undefined, { prepare: (blank) => blank.addInitScript(watchQuestion) })
  const entry = page.locator('#owu_analyzer')
  await entry
    .or(page.getByRole('button', { name: 'Narzędzia' }))
    .first()
    .click()
  if (!(await page.locator('#guide-owu-pytanie').isVisible())) await entry.click()
  return { app, page }
}

export default async function termsSearch(): Promise<Figure[]> {
  const { app, page } = await openAnalyser([insurers, productsOfEach, pages])
  const times: number[] = []
  for (let round = 0; round < rounds; round++) times.push(await timeSearch(page, `Towarzystwo ${round}`))
  await app.close()
  const [usual, slowest] = [0.5, 1].map((share) => percentile(times, share).toFixed(0))
  return [
    {
      what: 'the analyser finds its passages among 200 products',
      figure: `${usual} ms, slowest ${slowest} ms`,
      aim: 'under 500 ms',
    },
  ]
}

// The portfolio of an adviser with 10,000 policy holders, and a group policy with 500 people, in Chromium on the built app.
import type { Locator } from 'playwright-core'
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import { leadPath } from '@/core/database/paths'
import { newMember } from '@/core/policies/policies'
import type { LeadFields } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import { startApp } from '../tests/support/startApp'
import { percentile } from './support/percentile'
import type { Figure } from './support/runAll'
import { pick, sampleLead, sentence } from './support/sampleLead'

/**
 * Keep this a multiple of 250, since the batches below are written whole.
 */
const clients = 10_000
const employees = 500
const rounds = 9
const restMs = 400
const company = 'Zakłady Przykładowe'

/**
 * The remainders keep the date valid: years run from 2010 to 2025 and months from 01 to 09. Number
 * 25 gives 25 % 16 = 9 and 25 % 9 = 7, so 2019-08-15.
 */
function samplePolicy(number: number): Policy {
  return {
    id: `policy${number}`,
    insurer: pick(['PZU', 'Warta', 'Allianz']),
    product: sentence(2),
    number: String(number),
    policyCategory: pick(['life', 'motor', 'property']),
    premium: '1200.00',
    startDate: `20${10 + (number % 16)}-0${1 + (number % 9)}-15`,
    members: [newMember(sentence(2), 'Podstawowy')],
  }
}

/** Runs in the page: from the click until the frame that shows a client's row is drawn. */
async function timeOpening(menuEntry: HTMLElement): Promise<number> {
  const start = performance.now()
  menuEntry.click()
  // Looks at least one frame after the click. A row that is already there would end the wait at
  // once, so the list must be closed before.
  do await new Promise(requestAnimationFrame)
  while (!document.querySelector('main .list-row'))
  const { port1, port2 } = new MessageChannel()
  await new Promise((done) => {
    port1.onmessage = done
    port2.postMessage(null)
  })
  return performance.now() - start
}

/** Runs in the page: notes for each key how long it takes until its frame is drawn. */
function watchKeys(): void {
  // The array hangs on the global object because timeKeys reads it later through a separate call
  // into the page.
  const times: number[] = []
  Object.assign(globalThis, { keyTimes: times })
  // An event's timeStamp runs on the same clock as performance.now(), so the time a key waited
  // behind other work counts as well.
  addEventListener('keydown', ({ timeStamp: pressed }) => {
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = () => times.push(performance.now() - pressed)
    // From the key to its input event, to the next frame, to a message that arrives after
    // painting. A key that changes no field would leave its listener waiting for the next input,
    // so type letters here.
    addEventListener('input', () => requestAnimationFrame(() => port2.postMessage(null)), { once: true })
  })
}

/**
 * Each of the nine letters is held for 100 ms, which spaces them out. The splice empties the
 * page's array, so the next field starts without these times.
 */
async function timeKeys(field: Locator): Promise<number[]> {
  await field.click()
  for (const key of 'wartownia') await field.page().keyboard.press(key, { delay: 100 })
  return field.page().evaluate(() => (globalThis as unknown as { keyTimes: number[] }).keyTimes.splice(0))
}

export default async function portfolio(): Promise<Figure[]> {
  const app = await startApp()
  const person = await app.addPerson('adviser', { demoSeeded: true, hologramGuideOptOut: true })
  // The given fields come last and win over the sample ones: that is how client 0 becomes the firm
  // with the group policy.
  const sold = (number: number, fields: LeadFields = {}) => {
    const policy = samplePolicy(number)
    return {
      ...sampleLead(person, 'biuro'),
      status: statusSprzedana,
      activePolicy: policy,
      policies: [policy],
      ...fields,
    }
  }
  const members = Array.from({ length: employees }, () => newMember(sentence(2), 'Podstawowy', '1985-06-15'))
  const group = { ...samplePolicy(0), policyCategory: 'group', members }
  const firm: LeadFields = { clientType: 'Instytucja', companyName: company, activePolicy: group, policies: [group] }
  for (let start = 0; start < clients; start += 250) {
    await app.documents.batch((batch) => {
      for (let number = start; number < start + 250; number++)
        batch.set(leadPath(`lead${number}`), sold(number, number === 0 ? firm : {}))
    })
  }

  // An init script reaches just the documents loaded after it was added, so it has to be set on
  // the blank page.
  const page = await app.openAs(person, undefined, { prepare: (blank) => blank.addInitScript(watchKeys) })
  await page.waitForTimeout(10_000)
  const openings: number[] = []
  for (let round = 0; round < rounds; round++) {
    openings.push(await page.locator('#portfolio').evaluate(timeOpening))
    await page.waitForTimeout(restMs)
    // Leaves the portfolio, so that its rows are gone before the next opening is timed.
    await page.locator('#dashboard').click()
    await page.waitForTimeout(restMs)
  }

  await page.locator('#portfolio').click()
  const search = page.getByPlaceholder('Szukaj', { exact: true })
  const searchKeys = await timeKeys(search)
  await page.getByRole('button', { name: 'Grupówki' }).click()
  // The typed word is still in the field and would narrow the list in which the company is looked
  // for.
  await search.fill('')
  await page.getByText(company).click()
  // The button's name holds the number of members, so this finds it when the policy shows all 500.
  await page.getByRole('button', { name: `Pokaż listę (${employees})` }).click()
  // Both fields write to the same array in the page, so they are typed in one after the other.
  // Their 18 times are judged together.
  const formKeys = [
    ...(await timeKeys(page.getByRole('textbox', { name: 'Produkt', exact: true }))),
    ...(await timeKeys(page.getByRole('listitem').getByLabel('Imię i Nazwisko').first())),
  ]
  await app.close()

  // The slowest key is held against the aim; the median stands beside it. Of nine times that is
  // the fifth smallest.
  const typing = (times: number[]) =>
    `slowest ${Math.max(...times).toFixed(0)} ms, usual ${percentile(times, 0.5).toFixed(0)} ms`
  return [
    {
      what: 'the portfolio of 10,000 clients',
      figure: `${percentile(openings, 0.5).toFixed(0)} ms`,
      aim: 'under 300 ms',
    },
    { what: 'a key in its search', figure: typing(searchKeys), aim: 'every key under 30 ms' },
    { what: 'a key in a policy with 500 people', figure: typing(formKeys), aim: 'every key under 30 ms' },
  ]
}

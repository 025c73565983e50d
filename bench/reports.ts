// The analytics centre and the team panel of an office with 10,000 clients, and a structure of ten offices with 1,000
// each, in Chromium on the built app.
import type { Page } from 'playwright-core'
import { leadPath, organizationPath, structuresCollection } from '@/core/database/paths'
import type { LeadFields } from '@/core/records/lead'
import { inventClients } from '@server/demo/clients/inventClients'
import { officeClock } from '@server/demo/officeClock'
import type { TestPerson } from '@server/testing/startTestServer'
import { startApp, type TestApp } from '../tests/support/startApp'
import type { Figure } from './support/runAll'

const officeClients = 10_000
const offices = 10
const clientsEach = 1000
/** 20 Mbit/s in bytes. */
const slowLine = 2_500_000

/**
 * With one person in the list, `agent2` falls back to `agent`, who then has both the 60 and the 40
 * share. The caller picks `firstSerial` so that the serials of different offices stay apart.
 */
async function addClients(app: TestApp, people: TestPerson[], orgId: string, count: number, firstSerial: number) {
  const [agent, agent2 = agent] = people.map((person) => ({
    ...person,
    name: person.email,
    role: 'Doradca',
    phone: '',
  }))
  const team = { agent: { ...agent, share: 60 }, agent2: { ...agent2, share: 40 }, assistant: { ...agent, share: 0 } }
  const clients = inventClients(count, team as never, officeClock(new Date()), { orgId, firstSerial })
  // The last slice may be shorter, so the count need not be a multiple of 250.
  for (let start = 0; start < clients.length; start += 250) {
    await app.documents.batch((batch) => {
      for (const { id, lead } of clients.slice(start, start + 250)) batch.set(leadPath(id), lead as LeadFields)
    })
  }
}

/**
 * Measures from this process, so Playwright's own waiting and messages are included. The text a
 * step waits for must not be on the page when the step starts, or the time would end too early.
 */
async function timed(step: () => Promise<unknown>): Promise<number> {
  const start = performance.now()
  await step()
  return performance.now() - start
}

/** Runs in the page: the longest time for which it answered no key. */
function watchPauses(): void {
  // A timer is due every 10 ms and can't run while the page is busy. If one task takes 700 ms, the
  // next tick finds a gap of about 700. Even an idle page therefore shows about 10 ms and not 0.
  const pauses = { longest: 0 }
  Object.assign(globalThis, { pauses })
  let last = performance.now()
  setInterval(() => {
    const now = performance.now()
    pauses.longest = Math.max(pauses.longest, now - last)
    last = now
  }, 10)
}

/**
 * Reading also sets the value back to zero, so each call covers the time since the one before.
 * Call it just before a step to drop what came earlier, and again right after it.
 */
const longestPause = (page: Page) =>
  page.evaluate(() => {
    const { pauses } = globalThis as unknown as { pauses: { longest: number } }
    const { longest } = pauses
    pauses.longest = 0
    return longest
  })

const seconds = (ms: number) => `${(ms / 1000).toFixed(1)} s`
const milliseconds = (ms: number) => `${ms.toFixed(0)} ms`

export default async function reports(): Promise<Figure[]> {
  const app = await startApp()
  const known = { demoSeeded: true, hologramGuideOptOut: true }
  const manager = await app.addPerson('manager', { ...known, orgId: 'duze', role: 'Manager Zespołu' })
  const agent = await app.addPerson('adviser', { ...known, orgId: 'duze' })
  await app.documents.set(organizationPath('duze'), { name: 'Duże', ochronaDanychAgentow: true })
  // The order of the people matters: the adviser comes first and gets the 60 share, the manager
  // gets 40.
  await addClients(app, [agent, manager], 'duze', officeClients, 1)

  const ids = Array.from({ length: offices }, (_, place) => `biuro${place}`)
  // The director belongs to the first of the ten offices, which the structure below also names as
  // `biuroDyrektora`.
  const director = await app.addPerson('director', {
    ...{ ...known, orgId: ids[0], role: 'Manager Zespołu', strukturaId: 'struktura' },
  })
  await app.documents.set([structuresCollection, 'struktura'], { nazwa: 'Duża', biura: ids, biuroDyrektora: ids[0] })
  // The first serials are 100,000 for place 0 up to 1,000,000 for place 9. That leaves far more
  // room between offices than their 1,000 clients need.
  for (const [place, orgId] of ids.entries()) {
    await app.documents.set(organizationPath(orgId), { name: `Oddział ${place}`, strukturaId: 'struktura' })
    const person = await app.addPerson(`agent${place}`, { ...known, orgId })
    await addClients(app, [person], orgId, clientsEach, 100_000 * (place + 1))
  }

  const page = await app.openAs(manager, undefined, { prepare: (blank) => blank.addInitScript(watchPauses) })
  // Ten seconds after a list has opened, its texts are shared: that would fall into one of the figures.
  await page.waitForTimeout(15_000)
  // Throws away the pauses of loading, so that the next reading belongs to the team panel alone.
  await longestPause(page)
  const panel = await timed(async () => {
    await page.locator('#panel_menadzera').click()
    await page.getByText('Składka zespołu').first().waitFor()
  })
  const pause = await longestPause(page)
  // A locator is looked up anew at each use, so the same one serves before and after the change of
  // month.
  const premium = page.getByText(/^Składka zespołu: /)
  const shownMonth = await premium.textContent()
  // The step ends when the premium's text differs from the one remembered. It relies on the two
  // months not showing the same text; otherwise the wait would time out.
  const otherMonth = await timed(async () => {
    await page.locator('main [role=group] button[aria-pressed=false]').first().click()
    await premium.filter({ hasNotText: shownMonth! }).waitFor()
  })
  // These two clicks lead to the list of advisers and are left out of the time for the analytics
  // centre.
  await page.getByRole('button', { name: 'Manager', exact: true }).click()
  await page.getByRole('tab', { name: 'Agenci' }).click()
  const centre = await timed(async () => {
    await page
      .getByTitle(/raporty/i)
      .first()
      .click()
    await page.getByText('KELVO Score').waitFor()
  })
  const otherPeriod = await timed(async () => {
    await page.getByRole('button', { name: 'Poprz. miesiąc' }).click()
    await page.getByText('Prognoza tylko dla bieżącego miesiąca').waitFor()
  })
  const otherTab = await timed(async () => {
    await page.getByRole('tab', { name: 'Priorytety' }).click()
    await page.getByText('Plan Działań').waitFor()
  })

  // A second person signs in at full speed. The line is slowed down after that, so that loading
  // the app is not part of the figure.
  const slow = await app.openAs(agent, undefined)
  await slow.waitForTimeout(5000)
  const line = await slow.context().newCDPSession(slow)
  // Latency is in milliseconds and throughput in bytes a second: at this speed one megabyte takes
  // 0.4 seconds.
  const speed = { offline: false, latency: 20, downloadThroughput: slowLine, uploadThroughput: slowLine }
  await line.send('Network.emulateNetworkConditions', speed)
  // The two minutes are longer than Playwright's usual limit, so a slow result still becomes a
  // figure and not an error.
  const overSlowLine = await timed(async () => {
    await slow.getByRole('button', { name: 'Narzędzia' }).click()
    await slow.locator('#reports').click()
    await slow.getByText('KELVO Score').waitFor({ timeout: 120_000 })
  })

  const above = await app.openAs(director, undefined)
  await above.waitForTimeout(8000)
  // Offices are numbered from 0, so the wait is for 'Oddział 9', the last one added.
  const structure = await timed(async () => {
    await above.locator('#struktura').click()
    await above
      .getByText(`Oddział ${offices - 1}`)
      .first()
      .waitFor({ timeout: 60_000 })
  })
  await app.close()

  return [
    { what: 'the team panel of 10,000 clients', figure: seconds(panel), aim: 'under 5 s' },
    { what: 'the longest time in which the page answers no key meanwhile', figure: milliseconds(pause), aim: 'no aim' },
    { what: 'another month of it', figure: milliseconds(otherMonth), aim: 'under 500 ms' },
    { what: 'the analytics centre after it', figure: milliseconds(centre), aim: 'under 500 ms' },
    { what: 'another period there', figure: milliseconds(otherPeriod), aim: 'under 500 ms' },
    { what: 'another tab there', figure: milliseconds(otherTab), aim: 'under 200 ms' },
    { what: 'the analytics centre over 20 Mbit/s', figure: seconds(overSlowLine), aim: 'it ends' },
    { what: 'a structure of ten offices with 1,000 clients', figure: seconds(structure), aim: 'under 6 s' },
  ]
}

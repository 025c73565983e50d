// The workspace of an assistant whose three advisers have 3,000 clients each, in Chromium on the built app.
import { delegationDocId, delegationsCollection, leadPath } from '@/core/database/paths'
import { defaultDelegationScope } from '@/core/people/delegationRules'
import type { Delegation } from '@/core/records/secretariat'
import { inventClients } from '@server/demo/clients/inventClients'
import { storeAll } from '@server/demo/demoStep'
import { officeClock } from '@server/demo/officeClock'
import { demoOrgId, type DemoPeople, staff } from '@server/demo/staff'
import type { TestPerson } from '@server/testing/startTestServer'
import { startApp, type TestApp } from '../tests/support/startApp'
import { percentile } from './support/percentile'
import type { Figure } from './support/runAll'

const clientsEach = 3000
const rounds = 9
const restMs = 400

/** Runs in the page: the time from the click until the next frame is drawn. */
async function timeClick(button: HTMLElement): Promise<number> {
  // Waits for a single frame and for no particular content: this is how fast the page reacts to
  // the click. What is drawn in later frames is not counted.
  const start = performance.now()
  button.click()
  await new Promise(requestAnimationFrame)
  // The message is handled after the frame's layout and painting, which the animation frame
  // callback still precedes.
  const { port1, port2 } = new MessageChannel()
  await new Promise((done) => {
    port1.onmessage = done
    port2.postMessage(null)
  })
  return performance.now() - start
}

async function addAdvisers(app: TestApp, assistant: TestPerson): Promise<void> {
  const advisers = await Promise.all(
    ['first', 'second', 'third'].map((name) => app.addPerson(name, { orgId: demoOrgId })),
  )
  // Every role of the sample staff is filled by the first adviser. The clients are invented for
  // that one person and dealt out to the three below.
  const people = Object.entries(staff).map(([key, person]) => [key, { ...person, ...advisers[0] }])
  const clients = inventClients(
    clientsEach * advisers.length,
    Object.fromEntries(people) as DemoPeople,
    officeClock(new Date()),
  )
  await storeAll(
    app.documents,
    clients.map(({ id, lead }, place) => {
      // Dealt in turn: places 0, 3 and 6 go to the first adviser, 1, 4 and 7 to the second. Of
      // 9,000 clients each gets 3,000.
      const { uid, email } = advisers[place % advisers.length]
      // Meetings name their own user, so they have to move to the new adviser together with the
      // lead.
      const meetings = lead.meetings.map((meeting) => ({ ...meeting, user: email }))
      return [leadPath(id), { ...lead, deleted: false, agentUid: uid, agentEmail: email, meetings }]
    }),
  )
  // The assistant gets one active delegation from each adviser, stored under an id made of both
  // uids.
  for (const boss of advisers) {
    const delegation: Partial<Delegation> = {
      ...{ bossUid: boss.uid, bossEmail: boss.email, bossName: boss.email, orgId: demoOrgId },
      ...{ assistantUid: assistant.uid, assistantEmail: assistant.email, status: 'active' },
      scope: defaultDelegationScope,
    }
    await app.documents.set([delegationsCollection, delegationDocId(boss.uid, assistant.uid)], delegation)
  }
}

export default async function secretariat(): Promise<Figure[]> {
  const app = await startApp()
  const assistant = await app.addPerson('assistant', {
    orgId: demoOrgId,
    demoSeeded: true,
    hologramGuideOptOut: true,
  })
  await addAdvisers(app, assistant)

  const page = await app.openAs(assistant)
  // A round presses two tabs but opens the workspace and changes the week once: 18 times for
  // 'tab', nine for each of the others.
  const times: Record<'opened' | 'tab' | 'week', number[]> = { opened: [], tab: [], week: [] }
  const menu = (name: RegExp) => page.locator('[data-menu-row]').filter({ hasText: name })
  const tab = (name: RegExp) => page.getByRole('tab', { name })
  // Runs ten times for nine results, because round 0 is thrown away below.
  for (let round = 0; round <= rounds; round++) {
    // The order matters: the button for the next week is pressed while the calendar is open, and
    // the last step goes back to the work tab. Locators search when they are used, so they can be
    // made before their buttons exist.
    const steps = [
      ['opened', menu(/^Sekretariat/)],
      ['tab', tab(/^Kalendarz/)],
      ['week', page.getByRole('button', { name: 'Dalej', exact: true })],
      ['tab', tab(/^Praca/)],
    ] as const
    for (const [what, button] of steps) {
      // The first round waits for the lists and the code.
      await page.waitForTimeout(round === 0 ? 10 * restMs : restMs)
      const time = await button.evaluate(timeClick)
      if (round > 0) times[what].push(time)
    }
    // Leaves the workspace, untimed, so that the next round opens it again.
    await menu(/^Notatki/).click()
  }
  await app.close()

  const figure = (what: string, measured: number[]) => ({
    what,
    figure: `${percentile(measured, 0.5).toFixed(0)} ms`,
    aim: 'under 150 ms',
  })
  return [
    figure('the workspace for 9,000 clients opens', times.opened),
    figure('a change of its tab', times.tab),
    figure("a change of the calendar's week", times.week),
  ]
}

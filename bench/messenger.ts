// The messenger of an office with 20,000 messages, in Chromium on the built app.
import type { Page } from 'playwright-core'
import { ServerTime } from '@/core/database/documents'
import { dataPath, messagesCollection } from '@/core/database/paths'
import type { ChatMessage } from '@/core/records/messages'
import { minutaMs } from '@/core/time/days'
import { startApp, type TestApp } from '../tests/support/startApp'
import { percentile } from './support/percentile'
import type { Figure } from './support/runAll'
import { sentence } from './support/sampleLead'

/**
 * Together the 20,000 messages of the first figure. Keep both counts multiples of `slice`, because
 * addMessages writes whole slices: 60 batches for the office and 20 for the conversation.
 */
const inOffice = 15_000
const inConversation = 5000
const slice = 250
const rounds = 7
const restMs = 400

/**
 * The messages lie one minute apart and the newest is a minute old: with a count of 5,000, number
 * 0 is 5,000 minutes back and number 4,999 one minute.
 */
async function addMessages(app: TestApp, count: number, from: string, to: string): Promise<void> {
  const start = Date.now() - count * minutaMs
  for (let first = 0; first < count; first += slice) {
    await app.documents.batch((batch) => {
      for (let number = first; number < first + slice; number++) {
        // In a conversation the odd numbers go the other way, so both people write in turn. A
        // message to 'all' has no single person who could answer.
        const isAnswer = to !== 'all' && number % 2 === 1
        const message: ChatMessage = {
          text: sentence(8),
          senderEmail: isAnswer ? to : from,
          senderName: 'Anna Kos',
          recipientEmail: isAnswer ? from : to,
          timestamp: new ServerTime(start + number * minutaMs),
          read: true,
          orgId: 'biuro',
        }
        // The id starts with the recipient, so the numbers of the second call do not overwrite
        // those of the first.
        batch.set(dataPath(messagesCollection, `${to}${number}`), message)
      }
    })
  }
}

/** From the first byte of the page until its first screen has its figures. */
async function timeSignIn(app: TestApp, person: { email: string }): Promise<number> {
  const page = await app.openAs(person)
  // Until the heading exists the expression is falsy and the waiting goes on. Then it gives the
  // page's own clock, which starts with the navigation, so the way back to this process is not
  // counted.
  const drawn = await page.waitForFunction(() => document.querySelector('main h1, main h2') && performance.now())
  const time = Number(await drawn.jsonValue())
  await page.waitForTimeout(restMs)
  await page.context().close()
  return time
}

/** Runs in the page: from the press until the frame that shows the messages is drawn. */
async function timeOpening(row: HTMLElement): Promise<number> {
  // Playwright sends this function to the page as text: it may use its argument and the page's
  // globals, but no constant or import from here.
  const start = performance.now()
  row.click()
  do await new Promise(requestAnimationFrame)
  while (!document.querySelector('[role=dialog] ol li p'))
  // After the animation frame callback the browser still has to lay out and paint. A posted
  // message comes as a task of its own, behind that work.
  const { port1, port2 } = new MessageChannel()
  await new Promise((done) => {
    port1.onmessage = done
    port2.postMessage(null)
  })
  return performance.now() - start
}

async function openings(page: Page): Promise<number[]> {
  await page.locator('#guide-komunikator').click()
  const messenger = page.getByRole('dialog', { name: 'Komunikator' })
  const times: number[] = []
  for (let round = 0; round < rounds; round++) {
    const row = messenger.getByRole('button', { name: 'Anna Kos' })
    await row.waitFor()
    await page.waitForTimeout(restMs)
    // The click happens inside the page, so Playwright's checks and messages stay out of the time.
    times.push(await row.evaluate(timeOpening))
    // By key: no pointer has been at the row, so a click here would count as the second of the last one.
    await messenger.getByRole('button', { name: 'Wróć do listy' }).press('Enter')
  }
  return times
}

export default async function messenger(): Promise<Figure[]> {
  const app = await startApp()
  const profile = { demoSeeded: true, hologramGuideOptOut: true }
  const person = await app.addPerson('busy', profile)
  const colleague = await app.addPerson('anna', { ...profile, name: 'Anna Kos' })
  // The messages carry the orgId 'biuro'; this person belongs to 'ciche' and gives the figure
  // without messages.
  const quiet = await app.addPerson('quiet', { ...profile, orgId: 'ciche' })
  await addMessages(app, inOffice, colleague.email, 'all')
  await addMessages(app, inConversation, colleague.email, person.email)

  const signIns = { busy: [] as number[], quiet: [] as number[] }
  // The two take turns, so that a slow spell of the machine falls on both rows of times.
  for (let round = 0; round < rounds; round++) {
    signIns.busy.push(await timeSignIn(app, person))
    signIns.quiet.push(await timeSignIn(app, quiet))
  }
  const page = await app.openAs(person)
  await page.waitForTimeout(10_000)
  const opened = await openings(page)
  await app.close()

  const median = (times: number[]) => `${percentile(times, 0.5).toFixed(0)} ms`
  return [
    {
      what: 'signing in with 20,000 messages in the office / with none',
      figure: `${median(signIns.busy)} / ${median(signIns.quiet)}`,
      aim: 'the same',
    },
    { what: 'opening a conversation of 5,000 messages', figure: median(opened), aim: 'under 150 ms' },
  ]
}

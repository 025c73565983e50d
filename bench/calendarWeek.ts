// A week of the calendar with 300 entries, in Chromium on the built app.
import { addDaysIso, mondayOfWeek } from '@/core/time/days'
import { leadPath } from '@/core/database/paths'
import { minutesToTime } from '@/core/time/timeOfDay'
import { warsawToday } from '@/core/time/today'
import { startApp } from '../tests/support/startApp'
import { percentile } from './support/percentile'
import type { Figure } from './support/runAll'
import { sampleLead } from './support/sampleLead'

const entries = 300
const rounds = 9
const restMs = 400

/** Runs in the page: the time from the click until the frame that holds all cards is drawn. */
async function timeWeek(button: HTMLElement, total: number): Promise<number> {
  const start = performance.now()
  button.click()
  do await new Promise(requestAnimationFrame)
  while (document.querySelectorAll('main article').length !== total)
  const { port1, port2 } = new MessageChannel()
  await new Promise((done) => {
    port1.onmessage = done
    port2.postMessage(null)
  })
  return performance.now() - start
}

export default async function calendarWeek(): Promise<Figure[]> {
  const app = await startApp()
  const person = await app.addPerson('adviser', { demoSeeded: true, hologramGuideOptOut: true })
  const nextMonday = addDaysIso(mondayOfWeek(warsawToday()), 7)
  await app.documents.batch((batch) => {
    for (let number = 0; number < entries; number++) {
      const term = { date: addDaysIso(nextMonday, number % 7), time: minutesToTime(7 * 60 + number * 2) }
      const meetings = [{ id: `meeting${number}`, ...term, topic: 'Spotkanie', notes: 'Omówić dwa warianty oferty' }]
      batch.set(leadPath(`lead${number}`), { ...sampleLead(person, 'biuro'), meetings })
    }
  })

  const page = await app.openAs(person)
  await page.locator('#calendar').click()
  const weeks: number[] = []
  for (let round = 0; round < rounds; round++) {
    await page.waitForTimeout(round === 0 ? 10 * restMs : restMs)
    weeks.push(await page.getByTitle('Następny tydzień').evaluate(timeWeek, entries))
    await page.getByTitle('Poprzedni tydzień').click()
  }
  await app.close()

  return [{ what: 'a week with 300 meetings', figure: `${percentile(weeks, 0.5).toFixed(0)} ms`, aim: 'under 100 ms' }]
}

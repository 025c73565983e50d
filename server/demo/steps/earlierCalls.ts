/*
 * Adds older calls, between 90 and 365 days back, for the clients of all advisers. Each client
 * gets up to five tries, and each try draws a day, an hour and a result by weight.
 */
import { callEventsCollection } from '@/core/database/paths'
import type { CallEvent, CallResult } from '@/core/records/lead'
import { addDaysIso, weekdayOfIso } from '@/core/time/days'
import { nextWorkingDayIso } from '@/core/time/workingDays'
import { warsawDate } from '@/core/time/today'
import { type DemoStep, storeAll } from '../demoStep'

const quarter = 90
const year = 365
const results: [CallResult, number][] = [
  ['odebral', 55],
  ['nieodebral', 33],
  ['oddzwoni', 12],
]

/** The calls of the months before those that the clients' own stories tell of: mostly before noon, seldom on Fridays. */
export default {
  order: 47,
  fill({ documents, orgId, clients, clock, random }) {
    const calls: CallEvent[] = []
    for (const { id, lead, agent } of clients) {
      const known = warsawDate(lead.createdAt)
      for (let numerProby = 1; numerProby <= 5; numerProby++) {
        const day = nextWorkingDayIso(addDaysIso(clock.today, -random.between(quarter, year)))
        const weekday = weekdayOfIso(day) ?? 0
        // Drops a call that would fall on or before the day the client was created, and about six
        // in ten of those on a Friday.
        if (day <= known || (weekday === 5 && random.chance(0.6))) continue
        // The weight falls by one with each hour: 9 o'clock has 10, 12 o'clock has 7 and 17
        // o'clock has 2.
        const hour = random.weighted([9, 10, 11, 12, 13, 14, 15, 16, 17].map((one, place) => [one, 10 - place]))
        const result = random.weighted(results)
        calls.push({
          leadId: id,
          ...{ agentEmail: agent.email, agentUid: agent.uid, performedBy: agent.email, orgId, numerProby },
          ...{ wynik: result, outcome: result, day, dayOfWeek: weekday, hourOfDay: hour },
          timestamp: clock.moment(day, hour * 60 + random.between(0, 59)),
        })
      }
    }
    return storeAll(
      documents,
      calls.map((call) => [[callEventsCollection, random.id()], call]),
    )
  },
} satisfies DemoStep

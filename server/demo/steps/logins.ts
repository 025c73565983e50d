/*
 * Invents login and logout entries for the staff over the past thirty days and stores them in one
 * go. Days run from the oldest to yesterday, and chance decides who is absent, who goes out at
 * midday and who never logs out.
 */
import { loginHistoryCollection } from '@/core/database/paths'
import type { LoginHistoryEntry } from '@/core/records/user'
import { addDaysIso } from '@/core/time/days'
import { nextWorkingDayIso } from '@/core/time/workingDays'
import { type DemoStep, storeAll } from '../demoStep'

const days = 30

/** A month of working days: in the morning in, sometimes out for a meeting, in the afternoon out. */
export default {
  order: 46,
  fill({ documents, orgId, people, clock, random }) {
    const entries: LoginHistoryEntry[] = []
    for (let ago = days; ago > 0; ago--) {
      const day = addDaysIso(clock.today, -ago)
      // A working day is its own next working day; weekends and the like move forward and are
      // skipped.
      if (nextWorkingDayIso(day) !== day) continue
      for (const { uid, email, name } of Object.values(people)) {
        if (random.chance(0.15)) continue
        const note = (type: LoginHistoryEntry['type'], minutes: number) =>
          entries.push({ uid, orgId, email, name, type, timestamp: clock.moment(day, minutes) })
        // The minute ranges never overlap: in by 9:20, out from 11:00, back by 13:40, out from
        // 15:30. So a person's entries stay in order of time.
        note('login', random.between(460, 560))
        if (random.chance(0.3)) {
          note('logout', random.between(660, 700))
          note('login', random.between(760, 820))
        }
        // Some only close the lid.
        if (random.chance(0.9)) note('logout', random.between(930, 1050))
      }
    }
    return storeAll(
      documents,
      entries.map((entry) => [[loginHistoryCollection, random.id()], entry]),
    )
  },
} satisfies DemoStep

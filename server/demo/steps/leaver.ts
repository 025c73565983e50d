/*
 * Adds a departed adviser: a login, a blocked profile, a dozen invented clients, one meeting and
 * one hard deadline. The clients are invented against a clock set back by seven days, while the
 * dates of the meeting and the deadline are counted from the present clock. Everything is built in
 * memory first and stored together at the end.
 */
import { newHardDeadline } from '@/core/secretariat/hardDeadlines'
import { hardDeadlinesCollection, leadPath, userPath } from '@/core/database/paths'
import type { UserProfile } from '@/core/records/user'
import { addDaysIso, msPerDay } from '@/core/time/days'
import { newMeeting } from '../clients/clientEvents'
import { inventClients } from '../clients/inventClients'
import { type DemoStep, storeAll } from '../demoStep'
import { officeClock } from '../officeClock'

const clientCount = 12
/**
 * The import in newcomers.ts numbers its contacts from 600_000, so the two ranges stay apart.
 */
const firstSerial = 700_000

/** Who left the office a week ago: his clients have no adviser, and the manager's panel goes on saying so. */
export default {
  order: 26,
  async fill({ documents, orgId, people, clock, random, addLogin }) {
    const person = { name: 'Damian Kozera', role: 'Doradca', phone: '+48600100209' } as const
    const { uid, email } = await addLogin('agent6', person.name)
    const adviser = { ...person, uid, email, share: 1 }
    const lastDay = officeClock(new Date(clock.now.getTime() - 7 * msPerDay))
    const clients = inventClients(clientCount, { agent: adviser, assistant: adviser }, lastDay, { orgId, firstSerial })
    // The assertion needs at least one client who is not deleted. He is the same object as in the
    // list, not a copy, so what is added to his lead is stored with the rest.
    const client = clients.find(({ lead }) => !lead.deleted)!
    const scene = { ...client, caller: adviser, clock, random }
    const plannedAt = lastDay.now.toISOString()
    // Has to come before storeAll, which writes the lead with the meetings it holds by then.
    client.lead.meetings.push(newMeeting(scene, 'Spotkanie u klienta', clock.workday(3), '11:00', plannedAt))

    const createdAt = clock.moment(clock.workday(-700), 9 * 60)
    const profile: UserProfile = { ...person, email, orgId, createdAt, addedBy: people.manager.email, isBlocked: true }
    await storeAll(documents, [
      [userPath(uid), { ...profile, demoSeeded: true }],
      ...clients.map(({ id, lead }) => [leadPath(id), lead] as const),
      [
        [hardDeadlinesCollection, random.id()],
        newHardDeadline(
          {
            ...{ orgId, ownerUid: uid, ownerEmail: email, ownerName: person.name, actorEmail: email },
            ...{ leadId: client.id, leadName: client.lead.name, date: addDaysIso(clock.today, 9) },
            ...{ title: 'Wypowiedzenie OC', kind: 'umowa', consequence: 'Polisa przedłuży się sama na kolejny rok.' },
          },
          lastDay.now,
        ),
      ],
    ])
  },
} satisfies DemoStep

/*
 * Writes the sample records of each office in `otherOffices`: the organization, three people with
 * logins, clients, calls, goals and one audit entry. Logins come first, because the uid and email
 * they give are used in the records that follow. Everything for an office is then gathered into
 * one list of path and record pairs and handed to `storeAll`. Clock and random source are those of
 * the main demo office.
 */
import {
  auditLogsCollection,
  callEventsCollection,
  goalsCollection,
  idCeluAgenta,
  idCeluBiura,
  leadPath,
  organizationPath,
  privateUsersCollection,
  userPath,
} from '@/core/database/paths'
import { drawSupportPin } from '@/core/people/supportPin'
import type { CelSprzedazy } from '@/core/records/goal'
import type { UserProfile } from '@/core/records/user'
import { kluczMiesiaca, zakresMiesiaca } from '@/core/time/periods'
import { imposedOn } from '../../teams/structureOffices'
import { inventClients } from '../clients/inventClients'
import { type DemoOffice, type DemoStep, storeAll } from '../demoStep'
import { otherOffices, strukturaId, structureName } from '../structure'

type OtherOffice = (typeof otherOffices)[number]

/** The other offices of the structure at work, so that its director has something to compare. */
export default {
  order: 30,
  async fill(office) {
    // One office is finished before the next begins, so a failure in the first stops the second
    // from starting.
    for (const other of otherOffices) await fillOther(office, other)
  },
} satisfies DemoStep

async function fillOther(
  office: DemoOffice,
  { orgId, record, people, clients: count, firstSerial, goal }: OtherOffice,
) {
  const { documents, clock, random, addLogin } = office
  const createdAt = clock.moment(clock.workday(-700), 9 * 60)
  // `addLogin` supplies the `uid` and `email` that the entries in `otherOffices` lack. It is
  // spread last, so its fields win over equally named ones.
  const join = async (person: OtherOffice['people']['agent']) => ({
    ...person,
    ...(await addLogin(person.key, person.name)),
  })
  // `Promise.all` keeps the order of its input, so the names on the left must stay in the same
  // order as the array.
  const [manager, agent, assistant] = await Promise.all([people.manager, people.agent, people.assistant].map(join))
  const team = { manager, agent, assistant }
  const clients = inventClients(count, team, clock, { orgId, firstSerial })

  // The office's own `record` is spread after `imposedOn`, so an office can override what the
  // structure imposes.
  await storeAll(documents, [
    [
      organizationPath(orgId),
      {
        id: orgId,
        status: 'active',
        ownerEmail: manager.email,
        createdAt,
        ...imposedOn({ id: strukturaId, nazwa: structureName, biura: [] }),
        ...record,
      },
    ],
    ...Object.values(team).flatMap(({ uid, email, name, role, phone }) => {
      // `addedBy` is the owner of the main demo office, not this office's manager.
      const profile: UserProfile = { name, email, role, phone, orgId, createdAt, addedBy: office.people.owner.email }
      return [
        [userPath(uid), { ...profile, demoSeeded: true, hologramGuideOptOut: true }],
        [[privateUsersCollection, uid], { supportPin: drawSupportPin() }],
      ] as const
    }),
    ...clients.map(({ id, lead }) => [leadPath(id), lead] as const),
    ...clients.flatMap(({ calls }) => calls).map((call) => [[callEventsCollection, random.id()], call] as const),
    ...goalsOfYear(office, orgId, manager.uid, Object.values(team), goal),
    [
      [auditLogsCollection, random.id()],
      {
        orgId,
        type: 'info',
        action: 'KONTO_UTWORZONE',
        details: `Utworzono konto ${assistant.email}.`,
        user: manager.email,
        timestamp: clock.moment(clock.workday(-40), 10 * 60),
      },
    ],
  ])
}

/** Of the last twelve months and this one. The office's own goal is a little above the sum of its people's. */
function goalsOfYear(
  { clock, random }: DemoOffice,
  orgId: string,
  ustawil: string,
  people: readonly { uid: string; share: number }[],
  usual: number,
) {
  // `ago` runs from 0, the current month, to 12, the same month a year earlier.
  return Array.from({ length: 13 }, (_, ago) => {
    const miesiac = kluczMiesiaca(zakresMiesiaca(clock.now, -ago).od)
    // A null `agentUid` makes it the goal of the whole office.
    const goal = (agentUid: string | null, skladka: number): CelSprzedazy => ({
      ...{ orgId, typ: agentUid ? 'agent' : 'biuro', agentUid, miesiac },
      ...{ skladka, ustawil, zaktualizowano: clock.moment(`${miesiac}-01`, 9 * 60) },
    })
    // `share` is a percentage, so dividing by 33 gives someone with about a third of the clients
    // the usual goal. The draw varies it by up to a fifth, and the result is rounded to 500. With
    // usual 9000, share 50 and a draw of 100 it is 13636, stored as 13500.
    const own = people.map(({ uid, share }) =>
      goal(uid, Math.round((usual * share * random.between(80, 120)) / 33 / 100 / 500) * 500),
    )
    // The office goal is built on the rounded goals: 5500, 13500 and 8000 make 27000, a tenth more
    // is 29700, and rounding up to a thousand gives 30000.
    const sum = own.reduce((total, { skladka }) => total + skladka, 0)
    return [
      ...own.map((one) => [[goalsCollection, idCeluAgenta(one.agentUid!, miesiac)], one] as const),
      [[goalsCollection, idCeluBiura(orgId, miesiac)], goal(null, Math.ceil((sum * 1.1) / 1000) * 1000)] as const,
    ]
  }).flat()
}

import { calendarAddMonths, minutaMs } from '@/core/time/days'
import { mergeLifeFacts } from '@/core/leads/lifeFacts'
import { policyAnniversaryWindow } from '@/core/policies/policyAnniversary'
import type { LeadFields } from '@/core/records/lead'
import type { LifeProfile } from '@/core/records/lifeProfile'
import { minutesToTime } from '@/core/time/timeOfDay'
import type { OfficeClock } from '../officeClock'
import { type Random, seededRandom } from '../seededRandom'
import { demoOrgId, type DemoPeople, type DemoPerson } from '../staff'
import {
  added,
  answeredCall,
  booked,
  bought,
  type ClientEvent,
  declined,
  type DemoClient,
  lookedAfter,
  met,
  missedCall,
  newMeeting,
  notReached,
  type Scene,
  takenInHand,
  talked,
} from './clientEvents'
import { completePortfolio } from './completePortfolio'
import { inventContact } from './inventContact'
import { products } from './products'
import { stories } from './stories'
import type { Story } from './story'

/** The way by which a client came to where he is now. */
interface Course {
  events: ClientEvent[]
  /** The topics that his next appointment may have; none when nothing is planned. */
  next?: string[]
}

const toMeeting = [added, answeredCall, talked, booked]
const phoneCall = 'Rozmowa telefoniczna'

const openCourses: [Course, number][] = [
  [{ events: [added] }, 13],
  [{ events: [added, answeredCall, takenInHand], next: [phoneCall, 'Przygotowanie oferty'] }, 24],
  [{ events: [added, missedCall, answeredCall, talked], next: [phoneCall] }, 18],
  [{ events: [added, missedCall, missedCall, notReached], next: [phoneCall] }, 10],
  [{ events: toMeeting, next: ['Spotkanie u klienta', 'Spotkanie u klienta', 'Spotkanie online'] }, 20],
  [{ events: [...toMeeting, met], next: ['Przygotowanie oferty', 'Podpisanie polisy'] }, 15],
]

const closedCourses: [Course, number][] = [
  [{ events: [...toMeeting, met, bought] }, 15],
  [{ events: [added, missedCall, answeredCall, talked, booked, met, bought, lookedAfter] }, 35],
  [{ events: [...toMeeting, met, bought, answeredCall, bought, lookedAfter] }, 20],
  [{ events: [...toMeeting, met, bought, lookedAfter], next: [phoneCall] }, 7],
  [{ events: [added, missedCall, answeredCall, declined] }, 14],
  [{ events: [...toMeeting, met, declined] }, 9],
]

const sources = [
  ['Polecenie', 34],
  ['Ręcznie', 26],
  ['Strona WWW', 16],
  ['Facebook', 12],
  ['Import (Excel)', 8],
  ['LinkedIn', 4],
] as const

/** However large the client base, an office works on only so many at a time. */
const mostOpenClients = 600

/** Whose clients are invented. Phone and tax numbers are made from serials, so no two books may share any. */
interface ClientBook {
  orgId: string
  firstSerial: number
}

export function inventClients(
  count: number,
  people: Pick<DemoPeople, 'agent' | 'assistant'>,
  clock: OfficeClock,
  { orgId, firstSerial }: ClientBook = { orgId: demoOrgId, firstSerial: 0 },
): DemoClient[] {
  const random = seededRandom(firstSerial === 0 ? 'clients' : orgId)
  const shares = Object.values(people).map((person) => [person, person.share] as const)
  const openShare = Math.min(0.55, mostOpenClients / count)
  const takenSlots = new Set<string>()

  const clients = Array.from({ length: count }, (_, place) => {
    const agent = random.weighted(shares)
    const client = newClient(random.pick(stories), agent, orgId, firstSerial + place, clock, random)
    const caller = agent === people.agent && random.chance(0.2) ? people.assistant : agent
    const scene = { ...client, caller, clock, random }
    const isOpen = random.chance(openShare)
    const { events, next } = random.weighted(isOpen ? openCourses : closedCourses)
    if (events.includes(talked) || events.includes(takenInHand)) Object.assign(client.lead, whatTheAgentLearned(scene))
    // The recent months are busier than the early ones.
    play(scene, events, Math.floor(random.fraction() ** 1.6 * (isOpen ? 16 : 660)))
    if (next && random.chance(isOpen ? 0.92 : openShare * 2)) planNextStep(scene, random.pick(next), takenSlots)
    if (events.includes(declined) && random.chance(0.15))
      Object.assign(client.lead, { deleted: true, archivedAt: client.lead.history.at(-1)?.date })
    return client
  })
  if (firstSerial === 0) {
    completePortfolio(
      clients
        .filter(({ agent }) => agent === people.agent)
        .map((client) => ({ ...client, caller: client.agent, clock, random })),
    )
  }
  reviewAnniversaries(clients, clock)
  return clients
}

/** Anniversaries stand at the top of the list. Each agent has dealt with all of his but one. */
function reviewAnniversaries(clients: readonly DemoClient[], clock: OfficeClock): void {
  const withOneLeft = new Set<DemoPerson>()
  const date = clock.moment(clock.workday(-3), 11 * 60)
  for (const { id, lead, agent } of clients.filter(
    (client) => policyAnniversaryWindow(client.lead, clock.now).isWindow,
  )) {
    const content = '✅ KONTAKT ROCZNICOWY: Przegląd polisy wykonany.'
    if (withOneLeft.has(agent))
      lead.history.push({ id: `review_${id}`, date, type: 'anniversary_review', content, user: agent.email })
    withOneLeft.add(agent)
  }
}

function newClient(
  story: Story,
  agent: DemoPerson,
  orgId: string,
  serial: number,
  clock: OfficeClock,
  random: Random,
): DemoClient {
  const { need, premium } = products[story.products[0]]
  const lead: DemoClient['lead'] = {
    ...inventContact(story, serial, Number.parseInt(clock.today), random),
    clientIdentity: random.pick(story.identities),
    needs: need,
    policyType: need,
    amount: String(Math.round((premium * random.between(7, 14)) / 1200) * 10),
    source: random.weighted(sources),
    status: 'Nowy',
    leadScore: 10,
    agentEmail: agent.email,
    createdBy: agent.email,
    agentUid: agent.uid,
    orgId,
    deleted: false,
    isSystemHidden: false,
    ...(random.chance(0.15) && { message: random.pick(['rano', 'po pracy', 'wieczorem', 'weekend']) }),
    history: [],
    meetings: [],
    documents: [],
  }
  return { id: random.id(), lead, agent, story, calls: [] }
}

function whatTheAgentLearned(scene: Scene): LeadFields {
  const { story, random } = scene
  return {
    lifeProfile: lifeProfileOf(scene),
    stickyNote: random.chance(0.5) ? story.sticky : '',
    labelIds: story.label && random.chance(0.5) ? [story.label] : [],
  }
}

function lifeProfileOf({ story, clock, random }: Scene): LifeProfile {
  const told = story.facts.map((fact) => ({
    ...fact,
    when: fact.inMonths && calendarAddMonths(clock.today, fact.inMonths),
  }))
  const { facts } = mergeLifeFacts([], told, { now: clock.now })
  return { facts: facts.map((fact) => ({ ...fact, id: `f_${random.id()}` })), updatedAt: clock.now.toISOString() }
}

/** Lets the events happen a few days apart, in office hours, the last of them `daysAgo` days ago and none after now. */
function play(scene: Scene, events: ClientEvent[], daysAgo: number): void {
  const { clock, random } = scene
  const days = events.map(() => random.between(0, 7))
  events.forEach((event, index) => {
    const later = days.slice(index + 1)
    const day = clock.workday(-later.reduce((sum, gap) => sum + gap, daysAgo))
    const planned = Date.parse(clock.moment(day, 9 * 60 + index * 60 + random.between(0, 55)))
    const latest = clock.now.getTime() - (later.length + 1) * 10 * minutaMs
    event(scene, new Date(Math.min(planned, latest)).toISOString())
  })
}

function planNextStep(scene: Scene, topic: string, takenSlots: Set<string>): void {
  const { lead, agent, story, clock, random } = scene
  const plannedAt = lead.history.at(-1)?.date ?? clock.now.toISOString()
  const overdueDay = clock.workday(-random.between(1, 3))
  const comingDay = () => clock.workday(1 + Math.floor(random.fraction() ** 1.4 * 27))
  let date = random.weighted([
    [overdueDay > plannedAt ? overdueDay : clock.today, 12],
    [clock.today, 4],
    [comingDay(), 84],
  ])
  let hour = random.between(9, 16)
  for (let tries = 0; tries < 20 && takenSlots.has(`${agent.uid} ${date} ${hour}`); tries++) {
    date = comingDay()
    hour = random.between(9, 16)
  }
  takenSlots.add(`${agent.uid} ${date} ${hour}`)
  const notes = lead.status === 'Brak kontaktu' ? 'Trzecia próba kontaktu' : random.pick(story.nextSteps)
  lead.meetings.push({ ...newMeeting(scene, topic, date, minutesToTime(hour * 60), plannedAt), notes })
  if (random.chance(0.05)) lead.isPinned = true
}

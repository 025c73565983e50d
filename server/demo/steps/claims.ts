/*
 * Turns the claim stories into stored claims, and first writes the setting that opens claims to
 * everybody. Each story is matched with a client who had a fitting policy on the day of the event.
 * The claim is then opened and taken through the story's steps, with a log entry for each, and
 * saved with its log, medical notes and deadline mirrors. All records are gathered first and
 * stored in one call at the end.
 */
import { nowaSprawa, type NowaSzkoda, uzupelnijSprawe, zdarzenieSprawy } from '@/core/claims/caseRecord'
import { mirrorPath, newMirror, withMirrorIds } from '@/core/claims/deadlineMirrors'
import type { Path } from '@/core/database/documents'
import { claimPartPath, claimPath, systemConfigPath } from '@/core/database/paths'
import { type PolisaKlienta, polisyKlienta } from '@/core/policies/policies'
import type { PolisaSprawy, SprawaSzkody, WpisMedyczny } from '@/core/records/claim'
import type { SystemConfig } from '@/core/records/systemConfig'
import { addDaysIso } from '@/core/time/days'
import { type ClaimStory, claimStories } from '../claims/claimStories'
import type { DemoClient } from '../clients/clientEvents'
import { type DemoOffice, type DemoStep, storeAll } from '../demoStep'

type Records = (readonly [Path, object])[]

/** A story with the client to whom it happens. */
interface Event extends ClaimStory {
  client: DemoClient
  day: string
  /** The policy that should pay. */
  policy: PolisaKlienta
}

const openToEverybody: SystemConfig = { pilotSzkody: { wszyscy: true, pelny: true, biura: [], konta: [] } }

/** A claim in each state, each of another client who had such a policy that day. */
export default {
  order: 100,
  async fill(office) {
    const records: Records = [[systemConfigPath(), openToEverybody]]
    // A client leaves this set once a claim is his, so no one gets two. The set keeps the order of
    // office.clients, and the first match wins, so earlier stories have the wider choice.
    const untouched = new Set(office.clients)
    for (const story of claimStories) {
      const event = findEvent(story, untouched, office)
      // A story that finds no client is left out without an error.
      if (!event) continue
      untouched.delete(event.client)
      records.push(...claimRecords(event, office))
    }
    await storeAll(office.documents, records)
  },
} satisfies DemoStep

function findEvent(story: ClaimStory, clients: Iterable<DemoClient>, { people, clock }: DemoOffice): Event | null {
  const day = addDaysIso(clock.today, -story.daysAgo)
  for (const client of clients) {
    // Compares the person object itself, so clients must hold the same objects as office.people.
    if (client.agent !== people[story.agent]) continue
    // The policy must have begun by the day of the event, not merely by today; both are ISO dates,
    // so comparing strings is enough.
    const policy = polisyKlienta(client.lead).find(
      ({ kategoria, aktywna, od }) => kategoria === story.category && aktywna && od <= day,
    )
    if (policy) return { ...story, client, day, policy }
  }
  return null
}

function claimRecords(event: Event, { clock, random }: DemoOffice): Records {
  const id = random.id()
  const author = { user: event.client.agent }
  const timeOn = (day: string) => new Date(clock.moment(day, random.between(9 * 60, 16 * 60)))
  const openedAt = timeOn(event.day)

  let claim = nowaSprawa(author, { ...event.client.lead, id: event.client.id }, newClaim(event), openedAt)
  // Built before the steps run, so it records the status and kind the claim was opened with.
  const opening = { typ: 'utworzona', meta: { status: claim.status, rodzaj: claim.rodzaj }, dlaKlienta: true } as const
  const log = [zdarzenieSprawy(author, claim, opening, openedAt)]
  for (const { after, event: said, change } of event.steps) {
    const day = addDaysIso(event.day, after)
    // Hours are drawn at random, so a step on the opening day could fall before the opening. If
    // the claim was opened at 14:00 and the step draws 9:30, it is moved to 14:01.
    const at = new Date(Math.max(timeOn(day).getTime(), openedAt.getTime() + 60_000))
    // Each change receives the claim as the earlier steps left it, so the order of the steps
    // matters. The log entry below is made from the changed claim.
    claim = { ...claim, ...change(claim, day), updatedAt: at.toISOString() }
    log.push(zdarzenieSprawy(author, claim, said, at))
  }
  // Runs after the last step, because the mirrors stored below are made from the deadlines of this
  // final claim.
  claim = withMirrorIds(uzupelnijSprawe(claim, clock.now), id)

  // The medical description has the fixed id opis, one for a claim, while notes get random ids. A
  // mirror's path comes from the claim and the deadline's kind, so two deadlines of one kind would
  // share a path.
  return [
    [claimPath(id), claim],
    ...log.map((entry) => [claimPartPath(id, 'zdarzenia', random.id()), entry] as const),
    ...healthRecords(event, claim).map(
      (entry) => [claimPartPath(id, 'medyczne', entry.typ === 'opis' ? 'opis' : random.id()), entry] as const,
    ),
    ...claim.terminy.map(
      (deadline) => [mirrorPath(id, deadline.rodzaj), newMirror(author, id, claim, deadline, openedAt)] as const,
    ),
  ]
}

function newClaim(event: Event): NowaSzkoda {
  const { rodzaj, opis, miejsce, dniNaZgloszenie, ocKomunikacyjne, health, client, day, policy } = event
  // Every policy of the client is listed, not just the paying one. Without health data
  // zgodaMedyczna stays undefined.
  return {
    ...{ rodzaj, opis, miejsce, dniNaZgloszenie, ocKomunikacyjne },
    dataZdarzenia: day,
    poszkodowany: { klucz: 'klient', imie: client.lead.name ?? '' },
    polisy: polisyKlienta(client.lead).map((other) => judged(other, event)),
    towarzystwo: policy.towarzystwo,
    tryb: 'agent_reprezentowane',
    zgodaMedyczna: health && { data: day },
  }
}

function judged({ id, ...policy }: PolisaKlienta, { policy: paying, cytat }: Event): Partial<PolisaSprawy> {
  // Only the paying policy is chosen. It counts as covering when the story quotes a clause in
  // cytat and as possible when it does not; the others are marked as not covering.
  if (id !== paying.id) return { ...policy, polisaId: id, ocena: 'nieobjete' }
  return { ...policy, polisaId: id, wybrana: true, ocena: cytat ? 'objete' : 'mozliwe', cytat }
}

function healthRecords({ opis, health }: Event, { agentUid, createdAt }: SprawaSzkody): WpisMedyczny[] {
  if (!health) return []
  const { rozpoznanie, dniSzpitala, note } = health
  // Both entries carry the claim's own agent and creation time, so they look written at the
  // opening.
  const written = { kto: agentUid, kiedy: createdAt }
  const description: WpisMedyczny = { typ: 'opis', opis, rozpoznanie, dniSzpitala, ...written }
  return note ? [description, { typ: 'notatka', opis: note, ...written }] : [description]
}

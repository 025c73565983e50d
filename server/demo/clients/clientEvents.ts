// What can happen to a client. Each event writes what the app's own action would write.
import { addDaysIso, weekdayOfIso } from '@/core/time/days'
import { formatAmount2 } from '@/core/amounts/formatAmounts'
import { formatTimeWarsaw } from '@/core/time/formatDates'
import { meetingReminderMinutes } from '@/core/leads/leadMeetings'
import { initialEntryId, statusChangeText } from '@/core/leads/leadHistory'
import { contactConsentQuestion } from '@/core/leads/consents'
import { scoreAfterStatusChange, statusSprzedana } from '@/core/leads/leadVocabulary'
import { appendPolicy } from '@/core/policies/policies'
import type {
  CallEvent,
  CallResult,
  HistoryType,
  HistoryWhat,
  LeadFields,
  LeadMeeting,
  LoadedLead,
} from '@/core/records/lead'
import { addMinutesToTime, minutesToTime, timeToMinutes } from '@/core/time/timeOfDay'
import { warsawDate } from '@/core/time/today'
import type { OfficeClock } from '../officeClock'
import type { Random } from '../seededRandom'
import type { DemoPerson } from '../staff'
import { inventPolicy } from './inventPolicy'
import type { ProductKey } from './products'
import type { Story } from './story'

export interface DemoClient {
  id: string
  lead: LeadFields & Pick<LoadedLead, 'status' | 'history' | 'meetings'> & { orgId: string }
  agent: DemoPerson
  story: Story
  calls: CallEvent[]
}

/** A client while his past is being written. */
export interface Scene extends DemoClient {
  /** The agent, or his assistant. */
  caller: DemoPerson
  clock: OfficeClock
  random: Random
}

/** `at` is the event's ISO time. */
export type ClientEvent = (scene: Scene, at: string) => void

function log(
  { lead, agent, random }: Scene,
  at: string,
  type: HistoryType,
  content: string,
  { author = agent, what }: { author?: DemoPerson; what?: HistoryWhat[] } = {},
) {
  lead.history.push({ id: random.id(), date: at, type, content, user: author.email, ...(what && { what }) })
}

function setStatus({ lead }: Scene, status: string) {
  lead.status = status
  lead.leadScore = scoreAfterStatusChange(lead, status)
}

function moveTo(status: string, commentOf: (scene: Scene) => string): ClientEvent {
  return (scene, at) => {
    setStatus(scene, status)
    log(scene, at, 'status', statusChangeText(status, commentOf(scene)))
  }
}

const oneOf =
  (...texts: string[]) =>
  ({ random }: Scene) =>
    random.pick(texts)

function call(result: CallResult, text: string): ClientEvent {
  return (scene, at) => {
    const { id, lead, agent, caller, calls } = scene
    const day = warsawDate(at)
    calls.push({
      leadId: id,
      agentEmail: agent.email,
      agentUid: agent.uid,
      performedBy: caller.email,
      orgId: lead.orgId,
      wynik: result,
      outcome: result,
      numerProby: calls.length + 1,
      timestamp: at,
      day,
      dayOfWeek: weekdayOfIso(day) ?? 0,
      hourOfDay: Number.parseInt(formatTimeWarsaw(at)),
    })
    const isAnswered = result === 'odebral'
    log(scene, at, isAnswered ? 'call' : 'status', `${text} (próba #${calls.length})`, {
      author: caller,
      what: isAnswered ? [] : ['noAnswer'],
    })
  }
}

export function newMeeting(
  { agent, random }: Scene,
  topic: string,
  date: string,
  time: string,
  createdAt: string,
): LeadMeeting {
  const endTime = addMinutesToTime(time, topic.startsWith('Spotkanie') ? 60 : 30)
  return {
    id: random.id(),
    date,
    time,
    endTime,
    topic,
    reminderMinutes: meetingReminderMinutes,
    user: agent.email,
    createdBy: agent.email,
    completed: false,
    createdAt,
  }
}

export const added: ClientEvent = ({ lead, agent }, at) => {
  lead.createdAt = at
  lead.validUntil = addDaysIso(at.slice(0, 10), 90)
  lead.history.push({
    id: initialEntryId,
    date: at,
    type: 'system',
    content: `DODANO RĘCZNIE. Agent: ${agent.email}.`,
    user: agent.email,
  })
}

export const missedCall = call('nieodebral', '📵 Brak kontaktu — nie odebrał')
export const answeredCall = call('odebral', '📞 Połączenie odebrane')
export const notReached = moveTo(
  'Brak kontaktu',
  oneOf('Poczta głosowa, wysłany SMS.', 'Telefon wyłączony.', 'Spróbować po południu.'),
)
export const takenInHand = moveTo('W obsłudze', ({ story }) => story.talk)
export const talked = moveTo('Kontakt', ({ story }) => story.talk)
export const booked = moveTo(
  'Umówiony',
  oneOf('Termin potwierdzony SMS-em.', 'Przygotuje obecne polisy.', 'Chce zobaczyć dwa warianty.'),
)
export const declined = moveTo(
  'Niezainteresowany',
  oneOf('Zostaje przy obecnej polisie.', 'Za wysoka składka.', 'Wrócić do tematu za rok.', 'Ma agenta w rodzinie.'),
)

const meetingOutcome = oneOf(
  'Analiza potrzeb zrobiona, czeka na ofertę.',
  'Najbliżej wariantu środkowego, pyta o raty.',
  'Zakres pasuje, decyzja w ciągu tygodnia.',
  'Prosi o wyższą sumę i porównanie dwóch towarzystw.',
)

export const met: ClientEvent = (scene, at) => {
  const { lead, random } = scene
  const topic = random.weighted([
    ['Spotkanie u klienta', 3],
    ['Spotkanie online', 1],
  ])
  const start = minutesToTime(Math.max(0, Math.floor(timeToMinutes(formatTimeWarsaw(at)) / 30) * 30 - 60))
  const outcome = meetingOutcome(scene)
  const meeting = newMeeting(scene, topic, warsawDate(at), start, lead.history.at(-1)?.date ?? at)
  lead.meetings.push({ ...meeting, notes: lead.needs, completed: true, resolvedAt: at, outcome })
  setStatus(scene, 'Spotkanie odbyte')
  log(scene, at, 'meeting', `✅ ZREALIZOWANO: ${topic.toUpperCase()}\n\nWNIOSKI:\n${outcome}`, { what: ['met'] })
}

export const bought: ClientEvent = (scene, at) => buy(scene, at, scene.story.products[scene.lead.policies?.length ?? 0])

export function buy(scene: Scene, at: string, product: ProductKey): void {
  const { lead, clock, random } = scene
  const invented = inventPolicy(product, lead, warsawDate(at), clock, random)
  const policy = { ...invented, soldAt: at, soldBy: scene.agent.uid }
  const isAnnual = policy.paymentFrequency === 'annual'
  const sale: LeadFields = {
    ...appendPolicy(lead, policy),
    policyType: `${policy.insurer} - ${policy.product}`,
    amount: policy.premium,
    premiumType: isAnnual ? 'roczna' : 'miesięczna',
    soldAt: at,
  }
  Object.assign(lead, sale)
  setStatus(scene, statusSprzedana)
  const premium = isAnnual
    ? `Składka roczna: ${policy.premium} PLN`
    : `Składka: ${formatAmount2(Number(policy.premium) / 12)} PLN miesięcznie (rocznie: ${policy.premium} PLN)`
  log(scene, at, 'sold', `🏆 SPRZEDAŻ: ${sale.policyType}. ${premium}.`)
}

const afterSaleNote = oneOf(
  'Polisa doręczona, pierwsza składka opłacona.',
  'Wszystko w porządku, obiecuje polecić nas znajomym.',
  'Wyjaśnione, jak zgłosić szkodę przez telefon.',
  'Przy odnowieniu wrócić do wyższej sumy.',
)

export const lookedAfter: ClientEvent = (scene, at) => {
  log(scene, at, 'note', afterSaleNote(scene))
  scene.lead.zgodaKontakt ??= { zgoda: true, data: at, kto: scene.agent.email, tresc: contactConsentQuestion }
}

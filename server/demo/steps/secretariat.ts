/*
 * Gives the demo assistant a full working day: questions to her bosses, tasks ordered from her,
 * incoming contacts and hard deadlines. Each builder fills small samples up to whole records,
 * partly through the same newSecretariatRequest, newOfficeTask and newHardDeadline that come from
 * the core modules, and fill stores them all in one call. The client lists come from expected,
 * which picks an adviser's clients with a meeting ahead; the builders take fixed positions from
 * it, so the same position means the same client in each. Past moments are given as minutes before
 * the clock's now.
 */
import { newHardDeadline, type NewHardDeadline } from '@/core/secretariat/hardDeadlines'
import { newId } from '@/core/database/ids'
import { newSecretariatRequest } from '@/core/secretariat/newSecretariatRequest'
import { newOfficeTask, type TaskOrder } from '@/core/secretariat/newOfficeTask'
import {
  hardDeadlinesCollection,
  officeInboundCollection,
  officeTasksCollection,
  secretariatRequestsCollection,
} from '@/core/database/paths'
import type { InboundContact } from '@/core/records/office'
import type { OfficeTask, SecretariatRequest, ThreadMessage } from '@/core/records/secretariat'
import { addDaysIso } from '@/core/time/days'
import type { DemoClient } from '../clients/clientEvents'
import { type DemoOffice, type DemoStep, storeAll } from '../demoStep'
import type { DemoPerson } from '../staff'

/** The assistant's full day: what she asked, what was ordered from her, who called, and what must not be missed. */
export default {
  order: 60,
  // Pairs every record with its collection, then draws an id for each in list order. The records
  // of all four kinds go to storeAll together.
  async fill(office) {
    const records = [
      ...requests(office).map((record) => [secretariatRequestsCollection, record] as const),
      ...tasks(office).map((record) => [officeTasksCollection, record] as const),
      ...contacts(office).map((record) => [officeInboundCollection, record] as const),
      ...deadlines(office).map((record) => [hardDeadlinesCollection, record] as const),
    ]
    await storeAll(
      office.documents,
      records.map(([collection, record]) => [[collection, office.random.id()], record]),
    )
  },
} satisfies DemoStep

/** So many minutes ago. */
const ago = ({ clock }: DemoOffice, minutes: number) => new Date(clock.now.getTime() - minutes * 60_000).toISOString()
/**
 * Counted in minutes, the unit ago expects, so 3 * hour is 180 and day is 1440. A larger number
 * therefore means an earlier moment.
 */
const hour = 60
const day = 24 * hour

/** Clients of the adviser who have a meeting before them. */
function expected({ clients, clock }: DemoOffice, agent: DemoPerson): DemoClient[] {
  // Keeps the order of office.clients, which makes positions in the result stable between the
  // builders that call it. It may return fewer clients than a caller unpacks; those are then
  // undefined, and byClient copes with that.
  return clients.filter((client) => client.agent === agent && comingMeeting(client, clock.today))
}

/**
 * Returns the first meeting in stored order that is not completed and falls today or later, not
 * necessarily the nearest. ISO dates compare correctly as text, and a meeting without a date
 * counts as an empty string, which is less than any day and so never matches.
 */
function comingMeeting({ lead }: DemoClient, today: string) {
  return lead.meetings.find(({ completed, date = '' }) => !completed && date >= today)
}

/**
 * Both fields are always present, null and empty when there is no client, so spreading the result
 * also overwrites a lead set earlier.
 */
const byClient = (client: DemoClient | undefined) => ({
  leadId: client?.id ?? null,
  leadName: client?.lead.name ?? '',
})

/**
 * The id comes from newId and not from office.random. The minutes place the message in time, and
 * the author is copied in by e-mail and name.
 */
function message(office: DemoOffice, { email, name }: DemoPerson, minutes: number, text: string): ThreadMessage {
  return { id: newId(), at: ago(office, minutes), byEmail: email, byName: name, text }
}

/**
 * One request for each situation the two bosses may meet: urgent, under discussion, waiting for
 * approval of a mail, for information only, and decided either way.
 */
function requests(office: DemoOffice): SecretariatRequest[] {
  const { orgId, people, clock } = office
  const { agent, agent2, assistant } = people
  const [first, second, third, fourth] = expected(office, agent)
  // The question goes into newSecretariatRequest with the people and the client, while the rest of
  // the sample is spread over the result and so wins over its defaults. Notification follows one
  // minute after asking: a request of 12 minutes ago was notified 11 minutes ago.
  const ask = (
    boss: DemoPerson,
    client: DemoClient | undefined,
    minutes: number,
    { question, ...said }: Pick<SecretariatRequest, 'question'> & Partial<SecretariatRequest>,
  ): SecretariatRequest => ({
    ...newSecretariatRequest(
      {
        orgId,
        bossUid: boss.uid,
        bossEmail: boss.email,
        bossName: boss.name,
        assistantUid: assistant.uid,
        assistantEmail: assistant.email,
        assistantName: assistant.name,
        ...byClient(client),
        leadEmail: client?.lead.email,
        question,
      },
      new Date(ago(office, minutes)),
    ),
    notifiedAt: ago(office, minutes - 1),
    ...said,
  })
  // Its minutes tell how long ago the decision fell, not how long it took, and must be fewer than
  // those of the request. For the instalments question, asked 2880 minutes ago, 2 * day - 35 gives
  // 2845: seen 2847 minutes ago and decided two minutes later, 35 minutes after the question.
  // Status and decision take the same value.
  const decided = (
    boss: DemoPerson,
    minutes: number,
    status: 'approved' | 'rejected' | 'acknowledged',
    answer = '',
  ) => ({
    status,
    decision: status,
    answer,
    seenAt: ago(office, minutes + 2),
    decidedAt: ago(office, minutes),
    decidedBy: boss.email,
    readByAssistant: true,
  })

  // The moments inside one request must run forward. The second is asked 95 minutes ago, seen 40
  // ago, answered with a question 38 ago and replied to 30 ago; since the assistant wrote last, it
  // is unread for the boss. The first looks up the same coming meeting that put the client on the
  // list, and stores null if there is no such client.
  return [
    ask(agent, first, 12, {
      question: 'Klient prosi o przełożenie spotkania, jutro ma wyjazd służbowy. Pasuje ten termin?',
      kind: 'reschedule',
      urgency: 'urgent',
      meetingId: first ? (comingMeeting(first, clock.today)?.id ?? null) : null,
      proposal: { date: clock.workday(3), time: '14:00' },
    }),
    ask(agent, second, 95, {
      question: 'Klient pyta o 10% zniżki, jeśli doda drugi samochód. Zgadzamy się?',
      seenAt: ago(office, 40),
      messages: [
        message(office, agent, 38, 'Ile ma teraz lat bezszkodowych?'),
        message(office, assistant, 30, 'Siedem, sprawdziłam w UFG.'),
      ],
      unreadForBoss: true,
    }),
    ask(agent, third, 3 * hour, {
      question: 'Mail do klienta: Potwierdzenie ustaleń',
      kind: 'email_approval',
      draft: {
        subject: 'Potwierdzenie ustaleń',
        message: 'Dzień dobry,\n\npotwierdzam nasze ustalenia z rozmowy. Porównanie trzech ofert prześlemy do piątku.',
      },
    }),
    ask(agent2, undefined, 50, {
      question: 'Towarzystwo zmienia taryfę mieszkaniową od pierwszego. Wydruk leży na Twoim biurku.',
      kind: 'info',
      urgency: 'fyi',
    }),
    ask(agent, fourth, 2 * day, {
      question: 'Czy możemy rozłożyć składkę na cztery raty?',
      ...decided(agent, 2 * day - 35, 'approved', 'Tak, ale pierwsza rata przed startem ochrony.'),
    }),
    ask(agent2, undefined, 4 * day, {
      question: 'Czy zamawiamy kalendarze dla klientów?',
      ...decided(agent2, 4 * day - 5 * hour, 'rejected', 'W tym roku nie.'),
    }),
  ]
}

/**
 * Orders from both bosses, one of them already done.
 */
function tasks(office: DemoOffice): OfficeTask[] {
  const { orgId, people, clock } = office
  const { agent, agent2, assistant } = people
  // Skips the first four clients, which the requests use, and takes the fifth and sixth, so tasks
  // and requests are spread over different people.
  const [, , , , client, other] = expected(office, agent)
  // Marks a task as given to the assistant. An order without this spread, like the one about
  // greetings, names no assistant.
  const toEwa = { assistantUid: assistant.uid, assistantEmail: assistant.email, assistantName: assistant.name }
  // Passes the boss, the sample and the moment of ordering to newOfficeTask, which completes the
  // record.
  const order = (boss: DemoPerson, minutes: number, said: Pick<TaskOrder, 'title'> & Partial<TaskOrder>): OfficeTask =>
    newOfficeTask(
      { orgId, bossUid: boss.uid, bossEmail: boss.email, bossName: boss.name, ...said },
      new Date(ago(office, minutes)),
    )

  // The finished task is an ordinary order with later fields laid over it: ordered 2880 minutes
  // ago, seen 2820 ago and done 1440 ago. The status has to change together with doneAt, doneBy
  // and doneNote.
  return [
    order(agent, 25, {
      ...toEwa,
      title: 'Zadzwoń do rzeczoznawcy i potwierdź oględziny',
      details: 'Dom po zalaniu, klient jest na miejscu do 15:00.',
      priority: 'urgent',
      dueDate: clock.today,
      dueTime: '13:00',
      ...byClient(client),
    }),
    order(agent, 5 * hour, { title: 'Wyślij życzenia do klientów z tego tygodnia', dueDate: clock.workday(1) }),
    order(agent2, day, {
      ...toEwa,
      title: 'Zbierz numery VIN do oferty flotowej',
      details: 'Brakuje trzech aut, lista jest w dokumentach klienta.',
      dueDate: clock.workday(4),
    }),
    {
      ...order(agent, 2 * day, { ...toEwa, title: 'Odbierz podpisaną umowę cesji', ...byClient(other) }),
      status: 'done',
      seenAt: ago(office, 2 * day - hour),
      doneAt: ago(office, day),
      doneBy: assistant.email,
      doneNote: 'Skan jest na karcie klienta, oryginał w segregatorze.',
    },
  ]
}

/**
 * Calls and mails noted down by the assistant, for a particular boss or for nobody yet.
 */
function contacts(office: DemoOffice): InboundContact[] {
  const { orgId, people } = office
  const { agent, agent2, assistant } = people
  // The same client as in the first request, so one person appears both as a question and as a
  // caller.
  const [known] = expected(office, agent)
  // Defaults to an open telephone contact without a lead. A null boss gives null, null and an
  // empty name. Whatever a sample says is spread last and replaces these.
  const contact = (minutes: number, boss: DemoPerson | null, said: Partial<InboundContact>): InboundContact => ({
    orgId,
    bossUid: boss?.uid ?? null,
    bossEmail: boss?.email ?? null,
    bossName: boss?.name ?? '',
    fromName: '',
    fromPhone: '',
    fromEmail: '',
    channel: 'Telefon',
    topic: '',
    leadId: null,
    leadName: '',
    outcome: 'open',
    outcomeNote: '',
    requestId: null,
    handledBy: null,
    handledAt: null,
    createdAt: ago(office, minutes),
    createdBy: assistant.email,
    createdByName: assistant.name,
    ...said,
  })
  // Shared by three contacts, 70 minutes, one day and two days old, so that the same name and
  // number repeat exactly and read as one person calling again and again.
  const insistent = { fromName: 'Halina Borek', fromPhone: '601 555 014' }

  // Only the oldest of the three repeated calls is handled, twenty minutes after it came in:
  // created 2880 minutes ago and handled 2860 ago. The known client's phone is turned into text,
  // and to an empty string if absent.
  return [
    contact(8, agent, {
      ...byClient(known),
      fromName: known?.lead.name ?? '',
      fromPhone: String(known?.lead.phone ?? ''),
      topic: 'Chce dopisać żonę do polisy zdrowotnej',
    }),
    contact(70, agent2, { ...insistent, topic: 'Pyta o OC i AC dla dwóch aut' }),
    contact(day, agent2, { ...insistent, topic: 'Prosi o telefon w sprawie oferty' }),
    contact(2 * day, null, {
      ...insistent,
      topic: 'Dzwoniła, rozmowa się urwała',
      outcome: 'handled',
      outcomeNote: 'Oddzwonione, zostawiona wiadomość.',
      handledBy: assistant.email,
      handledAt: ago(office, 2 * day - 20),
    }),
    contact(3 * hour, null, {
      fromName: 'Spółdzielnia Zacisze',
      fromEmail: 'biuro@zacisze.example',
      channel: 'E-mail',
      topic: 'Zapytanie o ubezpieczenie części wspólnych',
    }),
  ]
}

/**
 * Dates that carry a consequence when missed, entered by the assistant on behalf of their owners.
 */
function deadlines(office: DemoOffice) {
  const { orgId, people, clock } = office
  const { agent, agent2, assistant } = people
  // The second client of the list, the one who also asks for a discount in the requests.
  const [, client] = expected(office, agent)
  // Counts calendar days from today with addDaysIso, not working days, so a date may fall on a
  // weekend. Negative numbers lie in the past.
  const due = (owner: DemoPerson, days: number, said: Pick<NewHardDeadline, 'title' | 'kind' | 'consequence'>) => ({
    ...{ orgId, ownerUid: owner.uid, ownerEmail: owner.email, ownerName: owner.name, actorEmail: assistant.email },
    date: addDaysIso(clock.today, days),
    ...said,
  })

  // The distances 2, 12, -1 and 26 show a deadline close by, two further off and one that passed
  // yesterday. Only the first belongs to a client, whose fields are added after due. All are
  // completed by newHardDeadline with the same clock.now.
  return [
    {
      ...due(agent, 2, {
        title: 'Wypowiedzenie OC po zakupie auta',
        kind: 'umowa',
        consequence: 'Klient zapłaci za dwie polisy naraz.',
      }),
      ...byClient(client),
    },
    due(agent, 12, {
      title: 'Druga rata składki za flotę',
      kind: 'skladka',
      consequence: 'Towarzystwo wypowie umowę i auta zostaną bez ochrony.',
    }),
    due(agent2, -1, {
      title: 'Odpowiedź na pismo Rzecznika Finansowego',
      kind: 'prawny',
      consequence: 'Brak odpowiedzi oznacza uznanie roszczenia.',
    }),
    due(agent2, 26, {
      title: 'Ważność oferty dla hali magazynowej',
      kind: 'oferta',
      consequence: 'Po tym dniu składka wzrośnie o nową taryfę.',
    }),
  ].map((said) => newHardDeadline(said, clock.now))
}

/*
 * Fills the shared panels of a demo office with sample records, all derived from one DemoOffice:
 * its people, its clients and its clock. Builder functions return plain records, and fill pairs
 * them with their collections and hands everything to storeAll in one call. Inside most builders a
 * small local helper supplies the defaults and spreads the sample's own fields last, so a sample
 * states only what sets it apart. Moments are counted back from clock.now and calendar days come
 * from clock.workday, which keeps the samples fresh relative to the clock whenever the demo is
 * filled.
 */
import {
  absencesCollection,
  dataPath,
  devBoardsCollection,
  officeDocumentsCollection,
  officeGoalsCollection,
  officeKnowledgeCollection,
  officePollsCollection,
  officeRecurringCollection,
} from '@/core/database/paths'
import { randomHexToken } from '@/core/database/ids'
import type { DevBoardDocument, DevBoardNote, DevBoardTask } from '@/core/records/devBoard'
import type {
  Absence,
  KnowledgeEntry,
  MeetingPoll,
  OfficeDocument,
  OfficeGoal,
  PollAnswer,
  PollParticipant,
  RecurringTaskTemplate,
} from '@/core/records/office'
import { msPerDay } from '@/core/time/days'
import { goalPeriodRange } from '@/core/time/periods'
import { type DemoOffice, type DemoStep, storeAll } from '../demoStep'
import type { DemoPerson } from '../staff'

/** What the office keeps beside its clients: papers to be signed, ready answers, its rhythm, goals, a poll, days away, the board. */
export default {
  order: 65,
  // Each record travels with the name of its collection, so one list can hold six kinds of record.
  // The "as const" keeps every entry a fixed pair; without it TypeScript would widen the pair to
  // an array of either type, and the destructuring below would lose track of which half is the
  // path and which the record.
  async fill(office) {
    const records = [
      ...documents(office).map((record) => [officeDocumentsCollection, record] as const),
      ...answers(office).map((record) => [officeKnowledgeCollection, record] as const),
      ...rhythm(office).map((record) => [officeRecurringCollection, record] as const),
      ...polls(office).map((record) => [officePollsCollection, record] as const),
      ...goals(office).map((record) => [officeGoalsCollection, record] as const),
      [absencesCollection, training(office)] as const,
    ]
    // Ids are drawn from office.random one per record, in list order, so a record inserted in the
    // middle changes which draw the later ones receive. The board draws no id: it is keyed by
    // orgId, which gives an office a single board document at a path that can be worked out from
    // the office alone.
    await storeAll(office.documents, [
      ...records.map(([collection, record]) => [[collection, office.random.id()], record] as const),
      [dataPath(devBoardsCollection, office.orgId), board(office)] as const,
    ])
  },
} satisfies DemoStep

/**
 * Steps back in units of msPerDay from the clock of the office, not from the system time. The
 * result keeps the clock's time of day in UTC and takes no account of weekends, unlike
 * clock.workday.
 */
const daysAgo = ({ clock }: DemoOffice, days: number) => new Date(clock.now.getTime() - days * msPerDay).toISOString()

/**
 * Spread into a record to name its author. Helpers place it before the sample's own fields, so a
 * sample could still replace it.
 */
const writtenBy = ({ email, name }: DemoPerson) => ({ createdBy: email, createdByName: name })

/**
 * Attaches papers to the first four clients of the agent, in the order the office lists them. With
 * fewer than four clients the missing ones are undefined, and the paper is still made, only
 * without a lead.
 */
function documents(office: DemoOffice): OfficeDocument[] {
  const { orgId, clients, people } = office
  const { agent, assistant } = people
  const [first, second, third, fourth] = clients.filter((client) => client.agent === agent)
  // The defaults describe a paper that was sent and is still open. It is created one day before it
  // is sent: age 9 gives sentAt nine days ago and createdAt ten days ago. Because said is spread
  // last, a draft can turn sentAt back to null and a closed paper can fill in the closing fields.
  // The agent owns the paper although the assistant is its author.
  const paper = (
    client: (typeof clients)[number] | undefined,
    age: number,
    said: Pick<OfficeDocument, 'title'> & Partial<OfficeDocument>,
  ): OfficeDocument => ({
    orgId,
    ownerUid: agent.uid,
    ownerEmail: agent.email,
    ownerName: agent.name,
    leadId: client?.id ?? null,
    leadName: client?.lead.name ?? '',
    fileName: '',
    fileUrl: '',
    status: 'sent',
    chaseAfterDays: 7,
    sentAt: daysAgo(office, age),
    closedAt: null,
    closedBy: null,
    closeNote: '',
    createdAt: daysAgo(office, age + 1),
    ...writtenBy(assistant),
    ...said,
  })
  // The ages are chosen against chaseAfterDays 7: the first paper has waited nine days and exceeds
  // it, the second has waited two and does not. The draft passes undefined as its client on
  // purpose and so has leadId null. Signed and rejected papers need status, closedAt, closedBy and
  // closeNote together, and closedAt must be nearer to now than the sending: sent 12 days ago and
  // closed 1 day ago, sent 20 and closed 6.
  return [
    paper(first, 9, { title: 'Pełnomocnictwo do wypowiedzenia OC' }),
    paper(second, 2, { title: 'Wniosek o ubezpieczenie mieszkania' }),
    paper(undefined, 0, { title: 'Umowa współpracy z warsztatem', status: 'draft', sentAt: null }),
    paper(third, 12, {
      title: 'Wniosek o polisę na życie',
      status: 'signed',
      closedAt: daysAgo(office, 1),
      closedBy: assistant.email,
      closeNote: 'Odesłał skan, oryginał idzie pocztą.',
    }),
    paper(fourth, 20, {
      title: 'Oferta ubezpieczenia firmy',
      status: 'rejected',
      closedAt: daysAgo(office, 6),
      closedBy: agent.email,
      closeNote: 'Odłożył na po wakacjach, zatrudnia nowych ludzi.',
    }),
  ]
}

/**
 * Ready answers from two authors. None of them depends on the clients, so the list is the same
 * however the client samples change.
 */
function answers(office: DemoOffice): KnowledgeEntry[] {
  const { orgId, people } = office
  // Every entry gets the same two dates, created 40 days ago and updated 10 days ago, so the
  // update falls after the creation. The context is optional here, and an entry that leaves it out
  // keeps the empty string instead of an undefined field.
  const answer = (
    author: DemoPerson,
    uses: number,
    said: Pick<KnowledgeEntry, 'question' | 'answer' | 'category' | 'tags'> & { context?: string },
  ): KnowledgeEntry => ({
    orgId,
    context: '',
    uses,
    createdAt: daysAgo(office, 40),
    updatedAt: daysAgo(office, 10),
    ...writtenBy(author),
    ...said,
  })
  // The use counts 14, 6 and 0 differ so that an order by use can be seen, and the last entry
  // shows one that was never used.
  return [
    answer(people.assistant, 14, {
      question: 'Czy mogę rozłożyć składkę na raty?',
      answer: 'Tak, na dwie albo cztery raty. Pierwszą płaci się przed początkiem ochrony.',
      context: 'Nie obiecuj rat bez dopłaty, to zależy od towarzystwa.',
      category: 'Ceny i warunki',
      tags: ['raty', 'składka', 'płatność'],
    }),
    answer(people.agent, 6, {
      question: 'Miałem stłuczkę, co teraz?',
      answer:
        'Proszę zrobić zdjęcia i spisać oświadczenie ze sprawcą. Szkodę zgłosimy razem, doradca oddzwoni jeszcze dziś.',
      context: 'Zgłoszenie szkody zawsze przekaż doradcy.',
      category: 'Procedury',
      tags: ['szkoda', 'kolizja'],
    }),
    answer(people.assistant, 0, {
      question: 'Do której jest czynne biuro?',
      answer: 'Od poniedziałku do piątku, od 9:00 do 17:00. Po godzinach proszę zostawić wiadomość.',
      category: 'Kontakty',
      tags: ['godziny', 'adres'],
    }),
  ]
}

/**
 * Templates of repeating tasks, ordered by the agent. They are only the patterns; no task is
 * created from them here.
 */
function rhythm(office: DemoOffice): RecurringTaskTemplate[] {
  const { orgId, people, clock } = office
  const { agent, assistant } = people
  // Fills both weekday and dayOfMonth with 1 whatever the pattern is, so a sample sets only the
  // one its pattern needs. The assistant fields start as null, null and an empty name, meaning
  // nobody is assigned; a sample that assigns somebody has to set all three together.
  const template = (
    said: Pick<RecurringTaskTemplate, 'title' | 'pattern'> & Partial<RecurringTaskTemplate>,
  ): RecurringTaskTemplate => ({
    orgId,
    bossUid: agent.uid,
    bossEmail: agent.email,
    bossName: agent.name,
    assistantUid: null,
    assistantEmail: null,
    assistantName: '',
    details: '',
    priority: 'normal',
    active: true,
    weekday: 1,
    dayOfMonth: 1,
    leadDays: 0,
    lastRunDate: null,
    createdAt: daysAgo(office, 60),
    createdBy: agent.email,
    ...said,
  })
  // The weekly summary sets weekday 5 and has a lastRunDate, so it looks like a template already
  // at work. The monthly one keeps dayOfMonth 1 and adds leadDays 3. The last is switched off with
  // active: false and keeps weekday 1. Neither of the last two has run yet, since lastRunDate
  // stays null.
  return [
    template({
      title: 'Przygotuj zestawienie tygodnia',
      details: 'Nowi klienci, polisy do odnowienia i to, co czeka na podpis.',
      pattern: 'weekly',
      weekday: 5,
      lastRunDate: clock.workday(-7),
      assistantUid: assistant.uid,
      assistantEmail: assistant.email,
      assistantName: assistant.name,
    }),
    template({ title: 'Przypomnij klientom o drugiej racie', pattern: 'monthly', leadDays: 3 }),
    template({ title: 'Zamów kartki urodzinowe', pattern: 'weekly', active: false }),
  ]
}

/**
 * The absence covers two working days, the second and third counted from the clock, and is entered
 * by the absent person. The substitute is a different person, the agent, copied in by uid, email
 * and name.
 */
function training({ orgId, people, clock }: DemoOffice): Absence {
  const { agent, agent2 } = people
  return {
    orgId,
    userUid: agent2.uid,
    userEmail: agent2.email,
    userName: agent2.name,
    from: clock.workday(2),
    to: clock.workday(3),
    kind: 'Szkolenie',
    note: 'Telefon odbieram w przerwach.',
    substituteUid: agent.uid,
    substituteEmail: agent.email,
    substituteName: agent.name,
    createdAt: clock.now.toISOString(),
    createdBy: agent2.email,
  }
}

/**
 * One open poll with two proposed dates. Nothing is chosen yet, so chosenOptionId and confirmedAt
 * are both null.
 */
function polls(office: DemoOffice): MeetingPoll[] {
  const { orgId, people, clock } = office
  const { agent, assistant } = people
  // Derives respondedAt from the votes, so the two cannot disagree: a guest with at least one vote
  // answered a day ago, a guest without votes has null. Each guest gets a token of his own from
  // randomHexToken, not from office.random.
  const guest = (name: string, email: string, votes: Record<string, PollAnswer> = {}): PollParticipant => ({
    token: randomHexToken(),
    name,
    email,
    votes,
    respondedAt: Object.keys(votes).length > 0 ? daysAgo(office, 1) : null,
  })
  // The keys of the votes must be ids from options, here t1 and t2, or a vote would belong to no
  // date. Adam has answered for both and Ewa for neither, which shows a poll halfway. Invitations
  // went out two days ago, before Adam's answer of one day ago.
  return [
    {
      orgId,
      ownerUid: agent.uid,
      ownerEmail: agent.email,
      ownerName: agent.name,
      title: 'Przegląd polis firmy transportowej',
      place: 'ul. Lipowa 12',
      durationMin: 60,
      note: '',
      options: [
        { id: 't1', date: clock.workday(4), time: '10:00' },
        { id: 't2', date: clock.workday(5), time: '13:00' },
      ],
      participants: [
        guest('Adam Prezes', 'adam.prezes@transport.example', { t1: 'yes', t2: 'maybe' }),
        guest('Ewa Księgowa', 'ewa.ksiegowa@transport.example'),
      ],
      leadId: null,
      leadName: '',
      status: 'open',
      chosenOptionId: null,
      confirmedAt: null,
      createdAt: daysAgo(office, 2),
      invitesSentAt: daysAgo(office, 2),
      ...writtenBy(assistant),
    },
  ]
}

/**
 * Goals for two people, all set by the agent, so the person a goal belongs to and its author can
 * differ.
 */
function goals(office: DemoOffice): OfficeGoal[] {
  const { orgId, people, clock } = office
  // Start from the person and the period; goalPeriodRange turns the period and the clock into the
  // fields of the range, which are spread in so that the range matches the stored period. A goal
  // is open as long as closedAt is null.
  const goal = (
    { uid, email, name }: DemoPerson,
    period: 'week' | 'month',
    said: Pick<OfficeGoal, 'metric' | 'target' | 'note'>,
  ): OfficeGoal => ({
    orgId,
    personEmail: email,
    personName: name,
    personUid: uid,
    period,
    ...goalPeriodRange(period, clock.now),
    createdAt: daysAgo(office, 3),
    closedAt: null,
    ...writtenBy(people.agent),
    ...said,
  })
  // The agent has two monthly goals that differ by metric, while the assistant has a weekly one,
  // so both kinds of period appear.
  return [
    goal(people.agent, 'month', { metric: 'meetings', target: 20, note: '' }),
    goal(people.assistant, 'week', { metric: 'calls', target: 40, note: 'Odświeżamy kontakt z bazą sprzed roku' }),
    goal(people.agent, 'month', { metric: 'signed', target: 4, note: '' }),
  ]
}

/**
 * Builds the whole board as one document. Its ids are numbers derived from the clock's
 * milliseconds, and epics lie below start while tasks lie above it, so they cannot meet: with
 * start 1,000,000 the epics are 998,000 and 999,000 and the tasks 1,000,001 to 1,000,004. Here the
 * name office is the id of the second epic, not the DemoOffice.
 */
function board({ people, clock }: DemoOffice): DevBoardDocument {
  const { manager, agent, agent2 } = people
  const start = clock.now.getTime()
  const [campaign, office] = [start - 2000, start - 1000]
  // The number n must be unique among the tasks, since it alone sets the id apart, and epicId must
  // be the id of an epic listed below. Without a person the task belongs to the whole team: owner
  // becomes ZESPÓŁ and both assigned fields are null. To give a colour without a person, pass
  // undefined in the person's place, as task 4 does.
  const task = (
    n: number,
    epicId: number,
    status: DevBoardTask['status'],
    content: string,
    person?: DemoPerson,
    color: DevBoardTask['color'] = 'yellow',
  ): DevBoardTask => ({
    id: start + n,
    epicId,
    status,
    content,
    color,
    owner: person?.name ?? 'ZESPÓŁ',
    assignedToUid: person?.uid ?? null,
    assignedToName: person?.name ?? null,
  })
  // Note ids are strings, so note 1 and task 1 share a number but not a value. Both content and
  // items are present on every note; a text note fills the first and a list note the second.
  const note = (n: number, said: Pick<DevBoardNote, 'type' | 'title'> & Partial<DevBoardNote>): DevBoardNote => ({
    id: String(start + n),
    content: '',
    items: [],
    status: 'idea',
    priority: 'medium',
    assignee: '',
    tags: [],
    createdAt: start + n,
    createdBy: manager.name,
    ...said,
  })
  // The change marks name the manager and carry start, the same moment the ids are built from.
  return {
    epics: [
      { id: campaign, title: 'Jesienne odnowienia', desc: 'Każdy klient z polisą do końca roku ma od nas telefon.' },
      { id: office, title: 'Biuro', desc: 'To, co ułatwia nam dzień.' },
    ],
    tasks: [
      task(1, campaign, 'not_started', 'Lista polis kończących się w grudniu'),
      task(2, campaign, 'in_progress', 'Wzór wiadomości przed odnowieniem', agent, 'blue'),
      task(3, campaign, 'done', 'Podział klientów między doradców', agent2, 'green'),
      task(4, office, 'not_started', 'Nowa tablica z godzinami otwarcia', undefined, 'pink'),
    ],
    staticNotes: [
      note(1, {
        type: 'text',
        title: 'Dzień otwarty w marcu',
        content: 'Zaprosić klientów na kawę i przegląd polis. Warsztat z sąsiedztwa chce się dołączyć.',
        status: 'review',
        assignee: manager.name,
      }),
      note(2, {
        type: 'list',
        title: 'Na spotkanie zespołu',
        items: [
          { id: '1', text: 'Wyniki miesiąca', done: true },
          { id: '2', text: 'Urlopy w wakacje', done: false },
        ],
        priority: 'high',
      }),
    ],
    lastChange: start,
    lastUpdateBy: manager.email,
    lastUpdateByUid: manager.uid,
  }
}

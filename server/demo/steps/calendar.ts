/*
 * Fills the demo calendar: two recurring blocks go onto the agent's user record, and a batch of
 * entries goes into the global calendar collection. Three builders sketch the entries from the
 * same people and clock, and entryOf turns each sketch into a full record with defaults, owner and
 * completion. Dates hang on clock.today, so entries before it come out done and the rest stay
 * open.
 */
import type { BlokadaKalendarza } from '@/core/time/calendarBlocks'
import { addDaysIso, mondayOfWeek } from '@/core/time/days'
import { dataPath, globalCalendarCollection, userPath } from '@/core/database/paths'
import type { GlobalEvent } from '@/core/records/calendar'
import { addMinutesToTime } from '@/core/time/timeOfDay'
import { type DemoOffice, type DemoStep, storeAll } from '../demoStep'
import type { DemoPerson } from '../staff'

const ownTasks = [
  'Rozliczyć prowizje za miesiąc',
  'Przejrzeć polisy do odnowienia',
  'Wysłać wnioski do towarzystwa',
  'Zamówić wizytówki i teczki',
  'Uzupełnić szkolenie IDD',
  'Przygotować listę poleceń',
  'Zadzwonić do likwidatora w sprawie szkody',
  'Zeskanować podpisane polisy',
  'Porównać nowe taryfy komunikacyjne',
  'Wysłać życzenia urodzinowe',
]

const schoolRun: BlokadaKalendarza = {
  id: 'school-run',
  od: '07:30',
  do: '09:00',
  dni: [4],
  dataOd: '',
  dataDo: '',
  etykieta: 'Szkoła Zosi',
  aktywna: true,
}

/**
 * The fields not repeated here, such as aktywna and the date limits, come from schoolRun, so
 * changing them there changes this block too.
 */
const sport: BlokadaKalendarza = {
  ...schoolRun,
  id: 'sport',
  od: '15:00',
  do: '16:30',
  dni: [3],
  etykieta: 'Trening',
}

/** Everybody's own tasks, the Monday briefing, a training over three days, and what fills the agent's weeks beside clients. */
export default {
  order: 30,
  async fill(office) {
    await office.documents.update(userPath(office.people.agent.uid), { kalendarzBlokady: [schoolRun, sport] })
    const entries = [
      ...Object.values(office.people).flatMap((person) => tasksOf(person, office)),
      ...teamEvents(office),
      ...agentsWeeks(office),
    ]
    return storeAll(
      office.documents,
      entries.map((entry) => [dataPath(globalCalendarCollection, office.random.id()), entry]),
    )
  },
} satisfies DemoStep

function tasksOf(person: DemoPerson, office: DemoOffice): GlobalEvent[] {
  const { random, clock } = office
  // Each index has a window of 14 offsets in a stride of 18, so two past tasks never draw the same
  // one: index 0 gives -1 to -14, index 1 gives -19 to -32. The coming ones work alike, with 1 to
  // 5, then 7 to 11.
  const past = Array.from({ length: 40 }, (_, index) => -(index * 18 + random.between(1, 14)))
  const coming = Array.from({ length: 5 }, (_, index) => index * 6 + random.between(1, 5))
  return [...past, 0, ...coming].map((offset) => {
    // Before and after the hours in which clients are met.
    const time = random.pick(['08:30', '17:30'])
    return entryOf(person, office, {
      date: clock.workday(offset),
      time,
      endTime: addMinutesToTime(time, 30),
      topic: 'Zadanie własne',
      notes: random.pick(ownTasks),
    })
  })
}

function teamEvents(office: DemoOffice): GlobalEvent[] {
  const { manager, agent, agent2, agent3, assistant, owner } = office.people
  const participants = [agent, agent2, agent3, assistant, owner].map(({ email }) => email)
  // Week 0 is the week of today. The briefings run from index 0, eight weeks back, to index 13,
  // five weeks ahead.
  const monday = (week: number) => addDaysIso(mondayOfWeek(office.clock.today), week * 7)
  const briefings = Array.from({ length: 14 }, (_, index) => ({
    date: monday(index - 8),
    time: '08:00',
    endTime: '08:30',
    topic: 'Wydarzenie służbowe',
    notes: 'Odprawa zespołu',
  }))
  const title = 'Szkolenie produktowe w Warszawie'
  // Monday plus 1 and plus 3 makes it Tuesday to Thursday. It names no hours, so the empty ones
  // from entryOf stay.
  const training = { date: addDaysIso(monday(3), 1), endDate: addDaysIso(monday(3), 3), topic: title, notes: title }
  // The manager owns these entries, which is why his address is not among the participants.
  return [...briefings, training].map((event) =>
    entryOf(manager, office, { ...event, participants, rodzaj: 'sluzbowe' }),
  )
}

function agentsWeeks(office: DemoOffice): GlobalEvent[] {
  const day = (offset: number) => addDaysIso(mondayOfWeek(office.clock.today), offset)
  const work = { topic: 'Wydarzenie służbowe', rodzaj: 'sluzbowe' } as const
  const own = { topic: 'Zadanie własne' }
  // Offsets count from this week's Monday: 1 is Tuesday, 6 is Sunday, 9 is Wednesday of next week.
  // In the last entry topic stands after the spread, so it replaces the one from work.
  return [
    { ...own, date: day(1), time: '07:30', endTime: '08:15', notes: 'Przegląd auta' },
    { ...work, date: day(2), time: '18:00', endTime: '19:00', notes: 'Szkolenie: nowe OWU mieszkań' },
    { ...own, date: day(6), time: '18:00', notes: 'Plan na przyszły tydzień' },
    { ...work, date: day(9), time: '18:00', endTime: '19:30', notes: 'Klub przedsiębiorców' },
    { ...work, date: day(11), endDate: day(12), topic: 'Targi', notes: 'Targi' },
  ].map((entry) => entryOf(office.people.agent, office, entry))
}

function entryOf({ email }: DemoPerson, { orgId, clock }: DemoOffice, entry: Omit<GlobalEvent, 'user'>): GlobalEvent {
  // ISO dates sort as plain strings. An entry of today is still open, and one over several days
  // goes by its first day.
  const completed = entry.date < clock.today
  // Defaults stand before the spread, so an entry can replace them; owner, creation and completion
  // stand after it, so it cannot. If today is the 10th, an entry of the 6th was created on the 3rd
  // at 15:00 and resolved on the 6th at 18:00, while one of the 20th was created on the 7th and
  // has no resolvedAt.
  return {
    time: '',
    endTime: '',
    endDate: '',
    participants: [],
    rodzaj: 'ogolne',
    ...entry,
    user: email,
    createdBy: email,
    createdAt: clock.moment(addDaysIso(completed ? entry.date : clock.today, -3), 15 * 60),
    completed,
    ...(completed && { resolvedAt: clock.moment(entry.date, 18 * 60) }),
    orgId,
    isGlobalEvent: true,
    reminderMinutes: 0,
  }
}

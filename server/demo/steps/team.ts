/*
 * Builds the manager's records about three agents of the demo office: weekly summaries, one-to-one
 * talks, licences, praise and a note. Separate builders return pairs of path and record without
 * storing anything, and `fill` joins them into a single `storeAll` call. Dates are counted from
 * the demo clock, so the records keep their distance from its present day. Where a person can have
 * many records the id is random or contains the week; where there is one, the id is the person's
 * uid.
 */
import {
  agentLicencesCollection,
  managerNotesCollection,
  oneToOneTalksCollection,
  praiseCollection,
  weeklySummariesCollection,
  weeklySummaryId,
} from '@/core/database/paths'
import type { Path } from '@/core/database/documents'
import type {
  NotatkaMenadzera,
  Pochwala,
  PodsumowanieTygodnia,
  Rozmowa1na1,
  UprawnieniaAgenta,
} from '@/core/records/team'
import { addDaysIso, msPerDay } from '@/core/time/days'
import { tydzienPodsumowania } from '@/core/time/periods'
import { type DemoOffice, type DemoStep, storeAll } from '../demoStep'
import { iddOf } from '../iddOf'
import type { DemoPerson } from '../staff'

/**
 * Pairs of where a record goes and what it holds, in the form `storeAll` takes.
 */
type Records = (readonly [Path, object])[]

/** What the manager keeps about her people: a year of weeks and talks, their papers, notes and praise. */
export default {
  order: 66,
  // The builders that use `random` draw from the same source in this order, so moving one changes
  // which draws the others get.
  fill: (office) =>
    storeAll(office.documents, [
      ...summaries(office),
      ...talks(office),
      ...licences(office),
      ...praise(office),
      note(office),
    ]),
} satisfies DemoStep

const weeksOfYear = 50

const obstacles = [
  'Dwóch klientów czeka na wycenę floty już drugi tydzień.',
  'Dużo odnowień naraz, brakuje czasu na nowych.',
  'Klienci odkładają decyzję na po świętach.',
  '',
]
const wishes = [
  'Pomoc przy ofercie grupowej dla warsztatu.',
  'Szkolenie z nowych warunków mieszkaniowych.',
  'Więcej telefonów z formularza na stronie.',
  '',
]
const replies = ['Pogadamy o tym w poniedziałek.', 'Piszę do towarzystwa, dam znać.', 'Dobra robota, tak trzymaj!']

/** Joanna has not written the one that is due. */
function summaries({ orgId, people, clock, random }: DemoOffice): Records {
  const { agent, agent2, agent3, manager } = people
  // `ago` counts weeks back from now. Weeks 0 and 1 are kept without a draw, except week 0 of
  // `agent`; each older week stays with a chance of 0.8. That leaves roughly 40 of the 50 weeks
  // for each person.
  return [agent, agent2, agent3].flatMap((person) =>
    Array.from({ length: weeksOfYear }, (_, ago) => ago)
      .filter((ago) => !(person === agent && ago === 0) && (ago < 2 || random.chance(0.8)))
      .map((ago) => {
        // A moment exactly `ago` weeks before now, so 3 gives 21 days back. It selects the week of
        // the summary and also serves as the time of the manager's reply.
        const end = clock.now.getTime() - ago * 7 * msPerDay
        const tydzien = tydzienPodsumowania(end)
        // The current week has no reply yet, last week has one for certain, and older weeks have
        // one with a chance of 0.4. The order of the conditions matters: no draw is made for weeks
        // 0 and 1.
        const isAnswered = ago > 0 && (ago === 1 || random.chance(0.4))
        const summary: PodsumowanieTygodnia = {
          orgId,
          agentUid: person.uid,
          tydzien,
          nastroj: random.weighted([
            [2, 1],
            [3, 3],
            [4, 4],
            [5, 2],
          ] as const),
          blokuje: random.pick(obstacles),
          potrzebuje: random.pick(wishes),
          ...(isAnswered && {
            odpowiedz: { tekst: random.pick(replies), kto: manager.uid, kiedy: new Date(end).toISOString() },
          }),
        }
        // The id joins person and week, so there is room for one summary per person in a week.
        return [[weeklySummariesCollection, weeklySummaryId(person.uid, tydzien)], summary] as const
      }),
  )
}

/** One a month with everybody, but Karolina's are overdue. Joanna's next one is planned. */
function talks({ orgId, people, clock, random }: DemoOffice): Records {
  const { agent, agent2, agent3, manager } = people
  // Builds one talk, held by default. `said` is spread last and replaces any default, which is how
  // a planned talk gets its status.
  const talk = (person: DemoPerson, offset: number, said: Partial<Rozmowa1na1>) => {
    const day = clock.workday(offset)
    // Agenda items are ticked only when the talk lies in the past. The creation day is a week
    // before a past talk, so offset -24 gives -31. For a future talk `Math.min` caps the offset at
    // 0, so offset 3 gives -7 and the record is never created after the present.
    const record: Rozmowa1na1 = {
      orgId,
      agentUid: person.uid,
      termin: `${day}T${random.pick(['09:30', '11:00', '14:00'])}`,
      status: 'odbyta',
      agenda: [
        { tekst: 'Cel miesiąca', zrobione: offset < 0 },
        { tekst: 'Plan na kolejny miesiąc', zrobione: offset < 0 },
      ],
      ustalenia: [],
      notatka: '',
      utworzyl: manager.uid,
      utworzono: clock.moment(clock.workday(Math.min(offset, 0) - 7), 9 * 60),
      ...said,
    }
    return [[oneToOneTalksCollection, random.id()], record] as const
  }
  // Eleven talks 30 days apart, going back from `lastOffset`: -24 leads to -324. Only the latest
  // has a note and an arrangement still open; those of earlier talks are done.
  const held = (person: DemoPerson, lastOffset: number) =>
    Array.from({ length: 11 }, (_, ago) =>
      talk(person, lastOffset - ago * 30, {
        ustalenia: [
          {
            tekst: random.pick(['Telefon do każdego odnowienia', 'Dwa spotkania tygodniowo więcej']),
            zrobione: ago > 0,
          },
        ],
        notatka: ago === 0 ? 'Spokojna rozmowa, cel na kolejny miesiąc jest realny.' : '',
      }),
    )
  // `agent3` has the oldest latest talk, 55 days back, and is the only one with none planned.
  return [
    ...held(agent, -24),
    ...held(agent2, -12),
    ...held(agent3, -55),
    talk(agent, 3, { status: 'zaplanowana' }),
    talk(agent2, 9, { status: 'zaplanowana' }),
  ]
}

function licences({ orgId, people, clock }: DemoOffice): Records {
  const { agent, agent2, agent3, manager } = people
  // Negative numbers give days in the past.
  const inDays = (days: number) => addDaysIso(clock.today, days)
  const papers = (person: DemoPerson, said: Partial<UprawnieniaAgenta>) => {
    // The register number is taken from `iddOf`, not typed here, so it follows that source. Fields
    // in `said` are spread last and add to or replace these defaults.
    const record: UprawnieniaAgenta = {
      rejestrNumer: iddOf(person).numerRpu,
      orgId,
      agentUid: person.uid,
      rejestrSprawdzono: inDays(-90),
      ustawil: manager.uid,
      zaktualizowano: clock.moment(clock.workday(-30), 10 * 60),
      ...said,
    }
    return [[agentLicencesCollection, person.uid], record] as const
  }
  // `daysAgo` is positive and negated here, so 60 becomes a date 60 days before today.
  const training = (nazwa: string, daysAgo: number, godziny: number) => ({ nazwa, data: inDays(-daysAgo), godziny })
  // The dates differ on purpose of display: one `do` of `agent` is only 19 days ahead, `ocDo` of
  // `agent2` passed four days ago, and `agent3` has no `pelnomocnictwa` field at all.
  return [
    papers(agent, {
      ocDo: inDays(210),
      pelnomocnictwa: [
        { towarzystwo: 'PZU', do: inDays(19) },
        { towarzystwo: 'Warta', do: inDays(240) },
      ],
      szkolenia: [training('Ubezpieczenia majątkowe', 60, 8), training('Obsługa szkód', 20, 4)],
      nieobecnosci: [{ od: inDays(30), do: inDays(37), powod: 'urlop', zastepstwo: agent2.name }],
    }),
    papers(agent2, {
      ocDo: inDays(-4),
      pelnomocnictwa: [{ towarzystwo: 'Generali', do: inDays(120) }],
      szkolenia: [training('Ubezpieczenia na życie', 45, 16)],
    }),
    papers(agent3, {
      ocDo: inDays(90),
      szkolenia: [training('Wdrożenie nowego agenta', 30, 6)],
    }),
  ]
}

function praise({ orgId, people, clock, random }: DemoOffice): Records {
  const { agent, agent2, manager } = people
  // The manager's name is stored beside her uid, so the praise carries its own copy of the name.
  const words = (person: DemoPerson, tekst: string, offset: number, przeczytana: boolean) => {
    const record: Pochwala = {
      orgId,
      agentUid: person.uid,
      tekst,
      od: manager.uid,
      odImie: manager.name,
      utworzono: clock.moment(clock.workday(offset), 15 * 60),
      przeczytana,
    }
    return [[praiseCollection, random.id()], record] as const
  }
  return [
    words(agent, 'Świetnie poprowadzona rozmowa z panem z warsztatu. Dziękuję!', -1, false),
    words(agent, 'Najwięcej odnowień w biurze w zeszłym miesiącu.', -33, true),
    words(agent2, 'Dziękuję za pomoc Karolinie przy pierwszej flocie.', -8, true),
  ]
}

/**
 * Returns one pair and not a list, so `fill` adds it without spreading. The id is the agent's uid,
 * which leaves room for one note per agent.
 */
function note({ orgId, people: { agent2, manager }, clock }: DemoOffice): Records[number] {
  const record: NotatkaMenadzera = {
    orgId,
    agentUid: agent2.uid,
    tekst: 'Myśli o specjalizacji w ubezpieczeniach firm. Wrócić do tego przy planie na wiosnę.',
    ustawil: manager.uid,
    zaktualizowano: clock.moment(clock.workday(-12), 16 * 60),
  }
  return [[managerNotesCollection, agent2.uid], record]
}

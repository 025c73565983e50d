/*
 * Fills the chat with office talk, announcements to the whole structure, private conversations and
 * a greeting for each person. Every text passes through one function, which turns a line into a
 * record with its sender, time and read mark. Extra fields given to that function win over what
 * the line says, and the greeting and the answered messages depend on this. All records are stored
 * in a single call.
 */
import { ServerTime } from '@/core/database/documents'
import { dataPath, messagesCollection } from '@/core/database/paths'
import { type ChatMessage, companyChannelId, officeChannelId } from '@/core/records/messages'
import { supportAddress } from '@/core/settings'
import { type DemoStep, storeAll } from '../demoStep'
import type { StaffKey } from '../staff'
import { strukturaId } from '../structure'

/** So that not even Christmas makes one day of two. */
const daysApart = 6

/** Days of writing ago, minutes after midnight, who, and what he wrote. */
type Line = readonly [daysAgo: number, minutes: number, author: StaffKey, text: string]

/**
 * Authors are keys of the staff, so names and addresses come from there when the records are
 * built.
 */
const office: readonly Line[] = [
  [4, 8 * 60 + 12, 'manager', 'Dzień dobry wszystkim! W czwartek o 9:00 krótkie spotkanie o wynikach miesiąca.'],
  [4, 8 * 60 + 20, 'agent2', 'Będę. Przyniosę zestawienie polis komunikacyjnych.'],
  [2, 14 * 60 + 5, 'agent3', 'Czy ktoś ma jeszcze wolne terminy na przegląd w piątek? Mam dwóch klientów z centrum.'],
  [2, 14 * 60 + 9, 'agent', 'Mogę wziąć jednego, po 13:00.'],
  [1, 9 * 60 + 40, 'admin', 'Nowe wizytówki są w sekretariacie.'],
]

/** Between two people, who take turns as the lines say. */
const conversations: readonly (readonly [StaffKey, StaffKey, readonly Line[]])[] = [
  [
    'agent',
    'agent2',
    [
      [3, 10 * 60 + 2, 'agent2', 'Cześć, masz kontakt do rzeczoznawcy od szkód wodnych?'],
      [3, 10 * 60 + 6, 'agent', 'Mam, zaraz podeślę numer. Dobrze ocenia i szybko odpisuje.'],
      [3, 10 * 60 + 15, 'agent2', 'Super, dzięki 👍'],
      [1, 15 * 60 + 30, 'agent2', 'Klient zadowolony, umówili się na jutro.'],
    ],
  ],
  [
    'agent',
    'manager',
    [
      [2, 11 * 60, 'manager', 'Joanno, jak poszło spotkanie w sprawie grupówki?'],
      [2, 11 * 60 + 25, 'agent', 'Dobrze, chcą dwa warianty do porównania. Wyślę do środy.'],
      [1, 8 * 60 + 10, 'manager', 'Świetnie. Daj znać, gdyby potrzebna była zniżka.'],
    ],
  ],
  [
    'agent',
    'assistant',
    [
      [1, 12 * 60 + 45, 'assistant', 'Przełożyłam telefon do pani Nowak na 16:00, prosiła o późniejszą porę.'],
      [1, 12 * 60 + 50, 'agent', 'Dziękuję, pasuje.'],
    ],
  ],
  ['agent2', 'agent3', [[1, 16 * 60, 'agent3', 'Podrzucisz mi jutro druki do analizy potrzeb?']]],
]

const announcements: readonly Line[] = [
  [
    5,
    9 * 60,
    'director',
    'Od przyszłego miesiąca obowiązuje nowy regulamin konkursu sprzedaży. Szczegóły na spotkaniach biur.',
  ],
  [1, 10 * 60, 'director', 'Gratulacje dla Biura Lipowa za najlepszy wynik kwartału! 🎉'],
]

export default {
  order: 45,
  fill({ documents, people, orgId, clock, random }) {
    // Fields are spread last and may replace anything above them, such as the sender or the read
    // mark.
    function message([daysAgo, minutes, author, text]: Line, recipientEmail: string, fields = {}) {
      const { email, name } = people[author]
      // Days of writing are stretched over the calendar: 1 becomes workday -1, 2 becomes -7 and 4
      // becomes -19. Lines with the same number stay on one day, and only their minutes set their
      // order.
      const record: ChatMessage = {
        text,
        senderEmail: email,
        senderName: name,
        recipientEmail,
        timestamp: new ServerTime(Date.parse(clock.moment(clock.workday(-1 - (daysAgo - 1) * daysApart), minutes))),
        // What came on the last day still waits for its reader.
        read: daysAgo > 1,
        orgId,
        ...fields,
      }
      return [dataPath(messagesCollection, random.id()), record] as const
    }
    // Announcements carry the structure and the list of its offices that they are meant for, here
    // this office alone.
    const company = { strukturaId, biuraStruktury: [orgId] }
    // Replaces the sender and text of the line it is sent with. That line is dated 6 days of
    // writing ago, which puts the greeting before all other messages and marks it as read.
    const greeting = {
      senderEmail: supportAddress,
      senderName: 'KELVO AI (Pomoc Techniczna)',
      text: 'Dzień dobry! Jestem asystentem KELVO. Zapytaj mnie, gdzie co jest i jak to zrobić.',
    }

    return storeAll(documents, [
      ...office.map((line) => message(line, officeChannelId)),
      ...announcements.map((line) => message(line, companyChannelId, company)),
      ...conversations.flatMap(([one, other, lines]) =>
        lines.map((line, place) => {
          // Whoever has answered must have read the message, even on the last day. The assistant's
          // line at 12:45 counts as read because the agent replies at 12:50, while that reply
          // itself stays unread.
          const isAnswered = lines.slice(place + 1).some(([, , author]) => author !== line[2])
          // The recipient is whichever of the two did not write the line.
          return message(line, people[line[2] === one ? other : one].email, isAnswered ? { read: true } : {})
        }),
      ),
      ...Object.values(people).map(({ email }) => message([6, 480, 'admin', ''], email, greeting)),
    ])
  },
} satisfies DemoStep

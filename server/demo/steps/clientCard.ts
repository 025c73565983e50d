/*
 * Enriches two clients that are already stored. The first adviser's client gets a note, later
 * meetings, a scanned policy, an analysis and a research report; the second adviser's client is
 * lent to the first for a limited time. Both are picked by the same search, and either part is
 * skipped when it finds nobody. The writes are updates of single fields, so the lead records have
 * to be there before this step.
 */
import { arrayUnion, ServerTime } from '@/core/database/documents'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { leadLoanDocId, leadLoansCollection, leadPath, storagePath } from '@/core/database/paths'
import type { LeadDocument, LeadLoan, LeadMeeting } from '@/core/records/lead'
import { minutaMs } from '@/core/time/days'
import { pdfWriter } from '../../needs/pdfWriter'
import type { DemoClient } from '../clients/clientEvents'
import type { DemoOffice, DemoStep } from '../demoStep'
import type { DemoPerson } from '../staff'

/**
 * Sets the expiry, the stored duration and the text in the history together, so the three agree.
 */
const loanHours = 72

/**
 * Stored on the lead as a JSON string, with isAiJSON set beside it.
 */
const analysis = {
  score: 8,
  temperature: 'Gorący',
  urgency: 'Polisa domu kończy się w przyszłym miesiącu',
  next_move: 'Zadzwoń po 16 z dwiema ofertami na dom i zaproponuj krótkie spotkanie.',
  opener: 'Dzień dobry, mam już porównanie, o które Pan prosił.',
  avoid: 'Nie zaczynaj od ceny.',
  cross_sell: ['Życie', 'OC w życiu prywatnym'],
  behavior: 'Odpowiada szybko, najchętniej na SMS.',
  psychology: 'Ceni konkrety i spokój.',
  obstacle: 'Obawia się drobnego druku.',
  draft_sms: 'Dzień dobry, tu Joanna Malinowska. Porównanie ofert na dom jest gotowe. Kiedy mogę zadzwonić?',
}

const research = `## Podsumowanie
Prowadzi małą firmę remontową, od sześciu lat w tym samym miejscu.

## Wskazówki do rozmowy
- Zapytaj o narzędzia w samochodzie.
- Zapytaj, kto prowadzi firmę, gdy choruje.`

/** One client with all that a card can hold, and one whom a colleague has lent to the first adviser. */
export default {
  order: 50,
  async fill(office) {
    const { agent, agent2 } = office.people
    const [known, lent] = [agent, agent2].map((adviser) => clientInTalks(office, adviser))
    if (known) await fillCard(office, known)
    if (lent) await lend(office, lent, agent)
  },
} satisfies DemoStep

function clientInTalks({ clients }: DemoOffice, agent: DemoPerson): DemoClient | undefined {
  const people = clients.filter((client) => client.agent === agent && client.lead.clientType === 'Osoba')
  // The order of the statuses is the order of preference, not the order of clients. If the first
  // client is at Kontakt and the fifth at Umówiony, the fifth is taken.
  const found = ['Spotkanie odbyte', 'Umówiony', 'Kontakt'].map((status) =>
    people.find(({ lead }) => lead.status === status && !lead.deleted),
  )
  return found.find((client) => client !== undefined)
}

async function fillCard(office: DemoOffice, { id, lead, agent }: DemoClient): Promise<void> {
  // One moment for the scan, the analysis and the report, so they all appear to come from the same
  // afternoon.
  const date = office.clock.moment(office.clock.workday(-1), 15 * 60)
  // An update replaces a whole array, so the meetings already on the lead are spread in first. The
  // documents field is set to the scan alone.
  await office.documents.update(leadPath(id), {
    stickyNote: 'Dzwonić po 16. Ma psa Reksia.',
    meetings: [...lead.meetings, ...laterTasks(office, agent)],
    documents: [await policyScan(office, id, agent, date)],
    aiSummary: JSON.stringify(analysis),
    aiSummaryDate: date,
    isAiJSON: true,
    osintReport: { date, author: agent.name, content: research, score: 72, reliability: 'ŚREDNIA', engine: 'agent' },
  })
}

function laterTasks({ clock, random }: DemoOffice, { email }: DemoPerson): LeadMeeting[] {
  // The reminder of 1440 minutes comes a full day before the meeting.
  const task = (inDays: number, topic: string, notes: string): LeadMeeting => ({
    ...{ id: random.id(), date: clock.workday(inDays), time: '12:00', endTime: '12:30', topic, notes },
    ...{ reminderMinutes: 1440, user: email, createdBy: email, completed: false, createdAt: clock.now.toISOString() },
  })
  // A week lies between the offsets 16, 23 and 30, so offer, talk and signing follow each other in
  // that order.
  return [
    task(16, 'Przygotowanie oferty', 'Dom i OC w życiu prywatnym w jednej polisie'),
    task(23, 'Spotkanie online', 'Omówienie oferty'),
    task(30, 'Podpisanie polisy', ''),
  ]
}

async function policyScan(
  office: DemoOffice,
  leadId: string,
  { email }: DemoPerson,
  at: string,
): Promise<LeadDocument> {
  const name = 'Polisa mieszkaniowa.pdf'
  const pdf = pdfWriter({ Title: name, Author: email })
  pdf.title('Polisa mieszkaniowa', 'Dokument przykładowy')
  pdf.paragraph('Obecna polisa klienta, do porównania z nową ofertą.')
  // The upload time in milliseconds stands before the name, so the same file name uploaded at
  // another moment gets another path.
  const path = storagePath('documents', office.orgId, leadId, `${Date.parse(at)}_${name}`)
  // The file is stored first, because the document entry needs the address that storeFile returns.
  const url = await office.storeFile(path, await pdf.finish('KELVO'))
  return { id: office.random.id(), name, url, type: 'application/pdf', uploadedAt: at, user: email }
}

async function lend({ documents, clock }: DemoOffice, { id, lead, agent }: DemoClient, helper: DemoPerson) {
  // The owner is the client's own adviser and the helper is the one who gets access for a while.
  // It expires 72 * 60 minutes, or three days, after the clock's now.
  const loan: LeadLoan = {
    leadId: id,
    leadName: lead.name ?? '',
    ownerUid: agent.uid,
    ownerEmail: agent.email,
    helperUid: helper.uid,
    helperEmail: helper.email,
    status: 'active',
    createdAt: clock.now.toISOString(),
    expiresAt: new ServerTime(clock.now.getTime() + loanHours * 60 * minutaMs),
    durationHours: loanHours,
  }
  const text = `PROŚBA O WSPARCIE (${loanHours} h): Przekazano do ${helper.email}. Notatka: Proszę o rozmowę, jestem na urlopie.`
  // The loan and the flags on the lead go in one batch, so a loan does not appear without its mark
  // on the card. The loan's id is made from client and helper, so lending the same client to the
  // same person again would write to the same record. The history is extended by arrayUnion, which
  // leaves its earlier entries in place.
  await documents.batch((batch) => {
    batch.set([leadLoansCollection, leadLoanDocId(id, helper.uid)], loan)
    batch.update(leadPath(id), {
      isSupportActive: true,
      supporterEmail: helper.email,
      history: arrayUnion(makeHistoryEntry('support', text, agent.email, clock.now)),
    })
  })
}

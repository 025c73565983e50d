// One client goes through the whole house. Every step is done by the function that does it in the app.
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { onCreateSmartPlannerEvents } from '@/app/handlers/calendarHandlers'
import { saveCallSummaryToLead } from '@/app/handlers/captureHandlers'
import type { Root } from '@/app/root'
import { callSessionEntries } from '@/calendar/planner/smartPlanner'
import { dodajDokumentSprawy, wgrajDokumentMedyczny } from '@/claims/caseFiles'
import { dodajNotatkeSprawy, zalozSprawe } from '@/claims/caseServices'
import { foldAccents } from '@/core/texts/foldText'
import * as paths from '@/core/database/paths'
import type { Account } from '@/core/people/accountWords'
import type { OtherRecords } from '@/core/leads/otherRecords'
import type { Lead } from '@/core/records/lead'
import type { MeetingPoll } from '@/core/records/office'
import type { ProfilPolecajacego } from '@/core/records/referrer'
import type { OfficeTask, SecretariatRequest } from '@/core/records/secretariat'
import type { TrainerLeadContext } from '@/core/records/trainer'
import type { SessionUser } from '@/core/records/user'
import { msPerDay } from '@/core/time/days'
import { isoDateInDays, nowIso, warsawToday } from '@/core/time/today'
import { handleFileUpload } from '@/leads/card/leadFiles'
import { handleInitiateCall, handleSaveCallResult } from '@/leads/contact/calls'
import { handleSendRemoteSMS } from '@/leads/contact/sms'
import { handleGdprExport } from '@/leads/gdpr/exportClientData'
import { handleGdprForget } from '@/leads/gdpr/forgetClient'
import { handleRegisterConsent } from '@/leads/gdpr/registerConsent'
import { handleSupportRequest } from '@/leads/loans/leadLoans'
import { handleConfirmSale } from '@/leads/sale/confirmSale'
import { sendReviewRequest } from '@/messaging/reviews/sendReviewRequest'
import { queueCampaign } from '@/messaging/studio/queueCampaign'
import { clientsWithAddress } from '@/messaging/studio/recipients'
import { defaultTemplate } from '@/messaging/studio/studioTemplate'
import { wywolajAnalizaPotrzeb } from '@/needs/needsService'
import { keepSession } from '@/platform/accounts/currentAccount'
import { callFunction } from '@/platform/callFunction'
import { addDocument, type Database, db } from '@/platform/database'
import { saveFile } from '@/platform/saveFile'
import { changePolicy, openClientForm, setContact } from '@/portfolio/client/clientForm'
import { saveClient } from '@/portfolio/client/saveClient'
import { uploadPolicyDocument } from '@/portfolio/reading/policyFiles'
import { sendRequest } from '@/secretariat/asking/sendRequest'
import type { RequestForm } from '@/secretariat/asking/useRequestForm'
import { grantDelegation } from '@/secretariat/delegations'
import { createHardDeadline } from '@/secretariat/hardDeadlines'
import { createInboundContact, resolveInboundContact } from '@/secretariat/inbound'
import { confirmPollOption, createMeetingPoll, sendPollInvitations } from '@/secretariat/meetingPolls'
import { createOfficeDocument } from '@/secretariat/officeDocuments'
import { claimOfficeTask, closeOfficeTask, createOfficeTask } from '@/secretariat/officeTasks'
import { sendQuickEmail } from '@/secretariat/quickMail'
import { decideSecretariatRequest } from '@/secretariat/requests'
import { emptyDesk, sessionOf } from '@/trainer/desk/deskState'
import { writePrompterHint } from '@/trainer/live/prompterDocument'
import { pruneLog } from '@server/database/storage/pruneLog'
import { sqlOn } from '@server/database/storage/sql'
import { addStock, giveMoney } from '@server/testing/marketStock'
import type { TestPerson } from '@server/testing/startTestServer'
import { closeTabsAnd, openTabAs } from '../support/officeTabs'
import { startTestOffice, type TestOffice } from '../support/testOffice'
import { testRoot } from '../support/testRoot'

// Vitest lifts these mocks above the imports, so the handlers get the stub from the start.
// `saveFile` hands nothing to a browser here; it only records its calls, and the test reads from
// it the file name under which the export was saved.
vi.mock('@/platform/saveFile', () => ({ saveFile: vi.fn(), saveBase64File: vi.fn() }))
vi.mock('@/platform/textPdf', () => ({ writeTextPdf: async () => new Blob() }))
// `server` is still unassigned when this factory is set up. It is read only inside the arrow, when
// an address is asked for, so nothing may call `serverUrl` before `beforeAll` has started the
// office.
vi.mock('@/platform/serverUrl', () => ({ serverUrl: (path: string) => server.url + path }))

const klient = {
  imie: 'Kunegunda',
  nazwisko: 'Wrzaszczyk',
  telefon: '732 908 164',
  email: 'kunia@poczta.example',
  miejscowosc: 'Kłodawa',
}
const name = `${klient.imie} ${klient.nazwisko}`
const address = 'Pstrągowa 17, Kłodawa'
/**
 * Keys of the `gdprExportClient` answer that must hold at least one entry. The steps below have to
 * fill every one of them; a list the export has beyond these does not fail the test.
 */
const exportedLists = [
  ...['history', 'documents', 'policies', 'meetings', 'referrals', 'calls', 'consents', 'mails', 'needsAnalyses'],
  ...['claims', 'panelAccess', 'panelRequests', 'panelPolicies'],
]
/**
 * Matched against text that has been stripped of accents and put in lower case, so the words here
 * must be written that way too: "Pstrągowa" is found as "pstragow". Between two digits of the
 * phone up to three other signs may stand, so 732908164, 732 908 164 and 732-908-164 all count.
 * The town is left out, as it does not point to him alone.
 */
const traits = new RegExp(`kunegund|wrzaszczyk|kunia|pstragow|${[...'732908164'].join('[^0-9a-z]{0,3}')}`)

/** Where he stands before, so that no step can pass without having stored what it should. */
const collectionsNamingHim =
  `analizy_potrzeb audit_logs consents hard_deadlines klienci klienci_index leadLoans mail_queue
  office_documents office_inbound office_polls office_tasks panel_access panel_policies panel_requests polecenia
  secretariat_requests szkody stored_files`.split(/\s+/)
/**
 * The segments are joined with a slash to give the form in which `traces` reports a collection.
 * Inside this callback `name` is the collection's, not the client's.
 */
const appDataNamingHim = ['kalendarz_ogolny', 'messages', 'users'].map((name) => paths.dataPath(name).join('/'))

/** What still tells of a forgotten client, and why. */
const forAMonth = {
  changes: 'a browser that was away learns from it what has changed',
  outbox: 'the operator reads there what went out',
}
/**
 * Only the keys are compared, the texts are there for the reader. The test puts the keys of
 * `forAMonth` before these and compares them with a sorted list, so a new key must keep the whole
 * in alphabetical order.
 */
const forGood = {
  unsubscribed_emails: 'he wants no more mails, whoever still has his address',
}

let server: TestOffice
let agent: TestPerson, assistant: TestPerson, helper: TestPerson
/**
 * What the assistant does in her own tab goes through this, beside the one session that `signIn`
 * keeps for the page. Handlers that take no database have to rely on that session instead.
 */
let ofAssistant: Database

// The order matters: people need a running server, and the agent must be signed in before he
// grants the delegation. That grant covers clients, notes and calendar, which the assistant
// touches later on his behalf.
beforeAll(async () => {
  server = await startTestOffice({ settings: { CLIENT_PORTAL_URL: 'https://portal.example', SMS_PRICE: '0' } })
  await server.documents.set(paths.systemConfigPath(), { panelKlienta: { biura: ['biuro'] } })
  agent = await server.addPerson('agent', {
    ...{ fcmToken: 'phone-of-agent', googleReviewUrl: 'https://g.page/r/biuro/review' },
    ...{ autoWelcome: true, autoPolicyRenewal: true, smsSince: { autoWelcome: '2020-01-01' } },
  })
  assistant = await server.addPerson('assistant', { fcmToken: 'phone-of-assistant' })
  helper = await server.addPerson('helper')
  ofAssistant = openTabAs(server.url, assistant)
  await signIn(agent)
  await grantDelegation(db, agent, assistant, 'biuro', { clients: true, notes: true, calendar: true })
})
// The session is dropped first, while the server still runs, and the tabs are closed together with
// the server after that.
afterAll(async () => {
  await keepSession(null)
  await closeTabsAnd(server)
})

/**
 * This replaces the session of the whole page, so whoever switches to another person has to switch
 * back. The account carries just the uid and the email; the cast hides that the rest is absent.
 */
const signIn = ({ uid, email, token }: TestPerson) => keepSession({ token, account: { uid, email } as Account })

const userOf = ({ uid, email }: TestPerson) => ({ uid, email, orgId: 'biuro', role: 'Doradca' }) as SessionUser

/** What his screens hold when they show this client. */
function rootOf(person: TestPerson, lead: Lead, values: object = {}): Root {
  // Names of setters the handlers may call to open or close windows. They are split at white
  // space, which makes the line break harmless, and each becomes a function that does nothing. A
  // handler that starts to use another setter may need its name added here.
  const setters = `setSmsLead setIsSmsModalOpen setIsSalesModalOpen setApkPoSprzedazy setConsentLead setIsConsentModalOpen
    setLeadConsents setIsSupportModalOpen setCallResultLead setCalledAboutMeeting setIsCallResultModalOpen setSelectedLeadId`
  // `values` is spread last so that a step can override what stands before it or add to it, as
  // `isWrittenTo` does with `smsLead` and the export with `requestConfirm`.
  return testRoot(person, {
    ...Object.fromEntries(setters.split(/\s+/).map((setter) => [setter, () => {}])),
    ...{ user: userOf(person), leads: [lead], selectedLeadId: lead.id, contacts: [helper], apkUst: {} },
    ...values,
  })
}

/**
 * The client's name is in the bytes, not just in most of the titles, so a copy whose title was
 * changed would still give him away wherever its content is kept.
 */
const pdf = (title: string) => new File([`%PDF-1.7 ${name}`], title, { type: 'application/pdf' })

/**
 * Timed jobs run first and the queue is worked after them, both at the same moment. Handing in a
 * later date lets time pass without waiting, as the end of the test does with 31 days.
 */
async function passJobs(now = new Date()) {
  await server.jobs.runTimed(now)
  await server.jobs.workQueue(now)
}

/** The collections, tables and files in which something tells of him. */
async function traces(): Promise<string[]> {
  const found = new Set<string>()
  const isTold = (content: string) => traits.test(foldAccents(content).toLowerCase())
  // The tables are asked of Postgres and not listed here, so a table added later is searched
  // without a change to this test.
  const tables = await server.pool.query(`select tablename from pg_tables where schemaname = 'public'`)
  for (const { tablename } of tables.rows) {
    for (const row of (await server.pool.query(`select * from "${tablename}"`)).rows) {
      // A byte column is read as text. As JSON it would become a list of numbers, in which no name
      // could ever be found, and the search would pass for the wrong reason.
      const values = Object.values(row).map((value) => (Buffer.isBuffer(value) ? String(value) : JSON.stringify(value)))
      // The table `documents` holds many collections, so there the row's collection is reported;
      // any other table is reported by its own name. The set keeps each place once, however many
      // rows tell of him.
      if (isTold(values.join(' '))) found.add(tablename === 'documents' ? row.collection : tablename)
    }
  }
  // Beside the cluster, which holds the rows, the data folder has what the database logs.
  const isFile = `not (pg_stat_file('../' || name)).isdir`
  // Postgres resolves these relative paths from its own data directory, so '..' is the folder
  // above the cluster. Folders are filtered out because their bytes cannot be read.
  const files = await server.pool.query(
    `select name, pg_read_binary_file('../' || name) as bytes from pg_ls_dir('..') as name where ${isFile}`,
  )
  // Guards the search itself: with a wrong folder the loop below would have no log to look at and
  // would report nothing, as if he had been forgotten.
  expect(files.rows.map((file) => file.name)).toContain('postgres.log')
  // The file's name is searched together with its content, since a title can name him too.
  for (const file of files.rows) if (isTold(`${file.name} ${file.bytes}`)) found.add(file.name)
  // Sorted because the later checks compare the whole array by position.
  return [...found].toSorted()
}

const storedFiles = async () => (await server.files.list('')).map(({ path }) => path)

/** By a referrer's link, in which he enters himself. A second referrer names him again. */
async function isReferred(): Promise<string> {
  // `place` is 0 and then 1, which gives the referrers different phones, 604400000 and 604400001.
  // Both times the same client fills in the form, so the office hears of him twice.
  for (const [place, imie] of ['Jan', 'Ewa'].entries()) {
    const referrer = { imie, nazwisko: 'Nowak', telefon: `60440000${place}`, email: '', firma: '', nip: '' }
    const wynagrodzenie = { typ: 'kwota_za_kontakt', wartosc: '50', warunek: 'po_zawarciu', opis: '' }
    const { answer } = await callFunction<{ id: string }>('polecajacyMenadzer', {
      ...{ akcja: 'dodaj', ...referrer, wynagrodzenie },
    })
    // The answer is used just for the id; the code that belongs in the referrer's link is read
    // from the stored profile.
    const { kod } = (await server.documents.find<ProfilPolecajacego>([paths.referrersCollection, answer.id!]))!
    const contact = { ...klient, temat: 'Dom', notatka: `Tu ${name}` }
    const form = { k: kod, www: '', czasMs: 9000, klient: contact, zgodaTelefon: true, zgodaEmail: true }
    // Called with no person, because the client who fills in the form has no account.
    expect((await server.call(null, '/api/polecam/klient', form)).status).toBe(200)
  }
  const [lead] = await server.documents.list<Lead>([paths.leadsCollection])
  expect(lead).toMatchObject({ name, agentUid: agent.uid })
  return lead.id
}

/**
 * Work passes between two people here: the agent orders and decides, the assistant carries out.
 * His name or phone is put into nearly every free text on purpose, since `traces` can prove that a
 * place is cleaned only if it told of him before.
 */
async function isServedByTheSecretariat(lead: Lead) {
  const client = { leadId: lead.id, leadName: name, leadEmail: klient.email }
  const boss = { bossUid: agent.uid, bossEmail: agent.email }
  const owner = { ownerUid: agent.uid, ownerEmail: agent.email }
  const order = { orgId: 'biuro', ...boss, title: `Zadzwoń do: ${name}`, details: klient.telefon, ...client }
  const taskId = await createOfficeTask(db, order)
  await claimOfficeTask(ofAssistant, taskId, assistant)
  // `handleSaveCallResult` is given no database, so the page's session must be the assistant's
  // while it runs. The agent is signed in again right after, for he takes the decision and
  // confirms the meeting below.
  await signIn(assistant)
  await handleSaveCallResult(rootOf(assistant, lead), lead, 'odebral')
  await signIn(agent)
  // Read back after the claim, so that the closing starts from the task as it is stored and not
  // from the order that created it.
  const task = (await server.documents.find<OfficeTask & { id: string }>([paths.officeTasksCollection, taskId]))!
  await closeOfficeTask(ofAssistant, task, 'done', assistant.email, `${name} czeka na ofertę`)

  const actor = { actorEmail: assistant.email }
  const call = { orgId: 'biuro', ...actor, ...boss, ...client, fromName: name, fromPhone: klient.telefon, topic: 'OC' }
  await resolveInboundContact(
    ofAssistant,
    { id: await createInboundContact(ofAssistant, call) },
    'handled',
    assistant.email,
    name,
  )
  const letter = {
    ...{ item: client, subject: `Oferta: ${name}`, message: `Dzień dobry, ${name}`, language: 'pl' as const },
    ...{ ...actor, ...boss },
  }
  await sendQuickEmail(ofAssistant, letter)

  const form = { boss, bossName: 'Jan', kind: 'decision', urgency: 'urgent', question: `Zniżka dla: ${name}?` } as const
  const asked = { ...form, ...client, subject: '', message: '', date: '', time: '', file: pdf(`${name}.pdf`) }
  const context = { user: assistant, orgId: 'biuro' }
  const requestId = await sendRequest(ofAssistant, asked as RequestForm, context)
  const request = (await server.documents.find<SecretariatRequest & { id: string }>([
    paths.secretariatRequestsCollection,
    requestId,
  ]))!
  // The jobs run while the request is still undecided, so that they meet it in that state; after
  // the next line it would be too late.
  await passJobs()
  await decideSecretariatRequest(db, request, 'approved', agent.email, `Tak, ${name} ją dostanie`)

  const said = { ...owner, ...actor, ...client, orgId: 'biuro' }
  await createOfficeDocument(ofAssistant, { ...said, title: `Umowa, ${name}` })
  const due = { date: isoDateInDays(3), consequence: `${name} zostanie bez OC`, kind: 'umowa' } as const
  await createHardDeadline(ofAssistant, { ...said, ...due, title: `Wypowiedzenie: ${name}`, notes: klient.telefon })
  const options = [1, 2].map((days) => ({ date: isoDateInDays(days), time: '10:00' }))
  const participants = [{ name, email: klient.email }]
  const pollId = await createMeetingPoll(ofAssistant, {
    ...{ ...said, title: `Spotkanie: ${name}`, language: 'pl' },
    ...{ options, participants },
  })
  await sendPollInvitations(ofAssistant, { id: pollId }, actor)
  // The options were handed in with a date and a time only. Their ids are on the stored poll, and
  // confirming needs one of them.
  const poll = await server.documents.find<MeetingPoll>([paths.officePollsCollection, pollId])
  await confirmPollOption(db, { id: pollId }, poll!.options[0].id, { actorEmail: agent.email })
}

async function isAnalysedAndInsured(lead: Lead) {
  const company = { imieNazwisko: 'Anna', numerRpu: '11223344/A', status: 'multiagencja', towarzystwa: 'Warta' }
  const answers = { forma: 'telefon', dataRozmowy: warsawToday(), ryzyka: ['zycie.smierc'], decyzja: 'odlozyl' }
  // The spread of `answers` and the key `agent` build the analysis alone: `agent` here is the
  // agency's data, not the signed-in person of the same name.
  const dane = {
    ...answers,
    klient: { imieNazwisko: name },
    agent: company,
    przekazanie: 'email',
    uwagiKlienta: address,
  }
  expect(await wywolajAnalizaPotrzeb({ akcja: 'zatwierdz', leadId: lead.id, dane })).toMatchObject({ ok: true })

  // The policy starts today and ends in 28 days, whatever its label says, so it is already close
  // to its end when the jobs run, for an agent who has `autoPolicyRenewal` switched on.
  await handleConfirmSale(rootOf(agent, lead), lead.id, {
    ...{ amount: '1200.00', monthlyAmount: '1200', paymentFrequency: 'annual', insurer: 'Warta', product: 'Dom' },
    ...{ policyNumber: 'P-1', startDate: warsawToday(), endDate: isoDateInDays(28), durationLabel: '1 rok' },
    ...{ strategicNotes: name, zgodaKontakt: true },
  })
  // The form has to be opened on the record as it is after the sale. The `lead` handed in was read
  // before it and knows nothing of the policy.
  let form = openClientForm(await server.storedLead(lead.id), null)
  form = setContact({ address })(form)
  const deps = {
    user: userOf(agent),
    // `formNow` and `edit` share the local variable `form`, as a screen shares its state. What the
    // upload changes lands there and is stored only by `saveClient`, which must therefore come
    // last.
    formNow: () => form,
    edit: (change: ReturnType<typeof changePolicy>) => void (form = change(form)),
    requestConfirm: () => {},
    clients: [],
  }
  expect(await uploadPolicyDocument(deps, form.currentId, pdf(`Polisa ${name}.pdf`))).toBe(true)
  await saveClient(db, form, { email: agent.email, orgId: 'biuro', owner: agent })
}

async function hasClaim(lead: Lead) {
  const ctx = { db, user: agent, orgId: 'biuro', orgIdKonta: 'biuro' }
  const said = { rodzaj: 'zdrowie_szpital', dataZdarzenia: warsawToday(), opis: name, zgodaMedyczna: {} } as const
  const claim = await zalozSprawe(ctx, lead, said, { opis: `${name} w szpitalu` })
  await dodajNotatkeSprawy(ctx, claim, `${name} prosi o telefon`)
  // The claim returned with the first document is the one passed on to the medical upload, so the
  // second file is added to the claim as the first one left it.
  const { sprawa } = await dodajDokumentSprawy(ctx, claim, pdf(`Pismo ${name}.pdf`), 'korespondencja')
  await wgrajDokumentMedyczny(ctx, sprawa, pdf(`Wypis ${name}.pdf`), 'wypis')
}

async function isWrittenTo(lead: Lead) {
  // `handleSendRemoteSMS` and `handleRegisterConsent` are given no client of their own; they find
  // him in the root, under `smsLead` and `consentLead`.
  const root = rootOf(agent, lead, { smsLead: lead, consentLead: lead })
  await handleInitiateCall(root, lead)
  await handleSendRemoteSMS(root, `Dzień dobry, ${name}`)
  await handleRegisterConsent(root, { content: 'Zgoda', channel: 'telefon' })
  expect(await sendReviewRequest(lead.id, 'wyslij')).toMatchObject({ ok: true, kanal: 'sms' })
  const template = { ...defaultTemplate('MARKETING', agent.email), subject: 'Nowości' }
  const campaign = { user: userOf(agent), senderName: 'Anna', scenario: 'MARKETING', template } as const
  // The client is read afresh for the list of recipients, and with his one address exactly one
  // mail has to be counted as sent.
  const sent = await queueCampaign({
    ...campaign,
    ...{ accentColor: 'blue', addresses: [klient.email], schedule: '', missingConsents: 0 },
    clients: clientsWithAddress([await server.storedLead(lead.id)]),
  })
  expect(sent).toMatchObject({ sent: 1 })
  // The queue has to be worked before the outbox is read. The mail looked for there must be
  // addressed to him and carry a link to unsubscribe, so another mail to him without one does not
  // satisfy the check.
  await passJobs()
  const link = (await server.outbox()).find(({ to, text }) => to === klient.email && text.includes('/unsubscribe'))
  expect(link).toBeDefined()
}

async function isTalkedAbout(lead: Lead) {
  const person: TrainerLeadContext = { id: lead.id, name, phone: klient.telefon }
  const talk = {
    startedAt: nowIso(),
    mode: 'record',
    lead: person,
    zgoda: null,
    liczby: null,
    isSummedUp: true,
  } as const
  // `emptyDesk` fills in whatever the talk does not set. He is named both in the transcript and in
  // the summary, and the summary goes on to his own card as well.
  const heard = { ...emptyDesk, talk, transcript: `Klient: Tu ${name}.`, summary: `${name} chce OC.` }
  await addDocument(db, paths.trainerSessionsPath(agent.uid), sessionOf(heard, name))
  await writePrompterHint(agent.uid, { text: `Zapytaj: ${name}`, time: '10:00:00' }, person)
  await saveCallSummaryToLead(rootOf(agent, lead), lead.id, heard.summary)
  await handleFileUpload(rootOf(agent, lead), lead.id, pdf(`Dowód ${name}.pdf`))
  await handleSupportRequest(rootOf(agent, lead), { supporterEmail: helper.email, note: name, hours: 72 })
  const slot = { date: isoDateInDays(1), start: 540, end: 600 }
  // A second person shares the calendar entry. Forgetting the client must take out his line alone,
  // and the end of the test checks that this one is what remains.
  const other = { id: 'other', name: 'Adam Gajda', phone: '601 000 000' }
  await onCreateSmartPlannerEvents(rootOf(agent, lead), callSessionEntries(slot, [lead, other]))
}

async function asksInHisPortal({ id: leadId }: Lead) {
  // Each call has to answer with `ok`, so a refused step fails here and not later as a missing
  // trace.
  const ask = async (body: object) => expect(await callFunction('panelKlientaAgent', body)).toMatchObject({ ok: true })
  await ask({ akcja: 'zapros', leadId })
  const record = { leadId, orgId: 'biuro', agentUid: agent.uid }
  const request = { ...record, typ: 'pytanie', tekst: `Tu ${name}`, status: 'nowa', kiedy: nowIso() }
  // The request and the policy are written straight into the store. The id 'request' must be the
  // one the last call names when it sets the status.
  await server.documents.set([paths.panelRequestsCollection, 'request'], request)
  await server.documents.set([paths.panelPoliciesCollection, 'policy'], { ...record, osoby: [name] })
  await ask({ akcja: 'prosbaStatus', leadId, id: 'request', status: 'gotowa' })
}

/** The exchange has the same person, under a card of its own. */
async function isTraded(): Promise<string> {
  // 100 is put on his account and the purchase costs 50, so it is covered. Bought stock gets a
  // card with the id `GIELDA_` and the stock's own id, which is why 'stock' is listed and
  // withdrawn as `GIELDA_stock`.
  await giveMoney(server.documents, agent, 100)
  await addStock(server.documents, 'stock', { contact: { name, phone: klient.telefon, email: klient.email, address } })
  const leadId = 'GIELDA_stock'
  const terms = { settlementType: 'flat', price: 60, splitPercent: 20, marketNote: 'Chce chronić rodzinę' }
  expect(await callFunction('gieldaKup', { leadId: 'stock', cena: 50 })).toMatchObject({ ok: true })
  expect(await callFunction('gieldaWystaw', { akcja: 'wystaw', leadId, ...terms })).toMatchObject({ ok: true })
  expect(await callFunction('gieldaWystaw', { akcja: 'wycofaj', leadId })).toMatchObject({ ok: true })
  return leadId
}

// The steps depend on their order: the referral creates the card, all others work on it, and the
// trade adds a second card for the same person. Then come export, forgetting and the lapse of a
// month. `lead` is read once at the start, so steps that need newer values read the card again
// themselves.
test('a client is served by everybody, gets all that is stored of him, and is forgotten everywhere', async () => {
  const leadId = await isReferred()
  const lead = await server.storedLead(leadId)
  await isServedByTheSecretariat(lead)
  await isAnalysedAndInsured(lead)
  await hasClaim(lead)
  await isWrittenTo(lead)
  await isTalkedAbout(lead)
  await asksInHisPortal(lead)
  const tradedId = await isTraded()
  // Written by the test itself, and only after the campaign to this address has gone out. It is
  // the one trace that has to outlive everything else.
  await server.documents.set([paths.unsubscribedEmailsCollection, klient.email], { at: nowIso() })
  await passJobs()

  // These two collections lie under the agent's own user, so their paths contain his uid and can
  // be put together only now.
  const own = ['suflerLive', 'trenerSessions'].map((collection) => `users/${agent.uid}/${collection}`)
  expect(await traces()).toEqual(expect.arrayContaining([...collectionsNamingHim, ...appDataNamingHim, ...own]))

  // Agrees at once to whatever is asked and keeps the question, so that the next check can read
  // what the agent was told.
  const requestConfirm = vi.fn((_question: string, yes: () => unknown) => yes())
  await handleGdprExport(rootOf(agent, lead, { requestConfirm }), lead)
  // His other card is named before the copy is handed out.
  expect(requestConfirm.mock.calls[0][0]).toContain(name)
  expect(saveFile).toHaveBeenCalledWith('rodo_eksport_Kunegunda_Wrzaszczyk.pdf', expect.anything())
  const { answer } = await callFunction<{ data: object }>('gdprExportClient', { leadId })
  // Empty lists are dropped first; otherwise a key without any entry would count as exported data.
  const lists = Object.entries(answer.data!).filter(([, value]) => Array.isArray(value) && value.length > 0)
  expect(lists.map(([list]) => list)).toEqual(expect.arrayContaining(exportedLists))

  // His other card is deleted for good, and shown nowhere else.
  await server.documents.update(paths.leadPath(tradedId), { deleted: true, isSystemHidden: true })
  const { answer: others } = await callFunction<OtherRecords>('gdprOtherRecords', { leadId })
  expect(others.cards).toMatchObject([{ id: tradedId, isDeletedForGood: true }])
  // Takes the word of confirmation and the ids of the other cards that are to go with this one.
  // The card bought on the exchange is named here although it is already marked as deleted.
  expect(await handleGdprForget({ id: leadId }, 'usuwam', [tradedId])).toBe(true)
  await passJobs()
  expect(await storedFiles()).toEqual([])
  // Unlike the check before the export, this one is exact: a single further place that tells of
  // him fails it.
  expect(await traces()).toEqual([...Object.keys(forAMonth), ...Object.keys(forGood)])
  const entries = await server.documents.list(paths.dataPath(paths.globalCalendarCollection))
  // With an array `toMatchObject` also compares the length, so one entry must be left, and its
  // notes must have lost the client's line.
  expect(entries).toMatchObject([{ notes: '• Adam Gajda – 601 000 000' }])

  // For the jobs a month passes by the date they are given. `pruneLog` takes no date, so for it
  // the rows of `changes` are made 31 days older instead.
  await passJobs(new Date(Date.now() + 31 * msPerDay))
  await server.pool.query(`update changes set at = at - interval '31 days'`)
  await pruneLog(sqlOn(server.pool))
  expect(await traces()).toEqual(Object.keys(forGood))
})

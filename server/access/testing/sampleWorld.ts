// Two offices, a structure and one person of every kind, over a real store. A person's uid is his name.
import { ServerTime, type Data, type Path, where } from '@/core/database/documents'
import { dataPath, systemConfigPath, userPath } from '@/core/database/paths'
import type { Session } from '../../accounts/session'
import type { Documents } from '../../database/contract'
import { openDocumentStore } from '../../database/openDocumentStore'
import { addPostings } from '../../database/storage/postings'
import { allFollowers, allJobs } from '../../jobs/frame/allJobs'
import { jobQueueCollection, type QueuedWork } from '../../jobs/frame/enqueue'
import type { Services } from '../../services'
import { emptyDatabase } from '../../testing/emptyDatabase'
import { collectionLayouts } from '../allRules'
import { callerOf } from '../identify'

/**
 * A person's address follows from his name, so whoever knows the uid can also build the e-mail
 * that many records use instead.
 */
export const mail = (name: string) => `${name}@kelvo.example`

/**
 * One side of an acquaintance. Each person keeps his own list, so a mutual contact needs two
 * entries: `agent` lists `partner` and `penpal`, and each of them lists `agent` with the same
 * level.
 */
export const contact = (uid: string, accessLevel: string) => ({
  uid,
  email: mail(uid),
  name: uid,
  accessLevel,
  addedAt: '2026-01-01',
})

/**
 * Only what differs from the defaults in `openSampleWorld`, where everybody starts as a `Doradca`
 * of `biuro`. An empty object is therefore an ordinary person of that office, and `manager`
 * differs from him by role alone.
 */
const profiles = {
  agent: {
    externalContacts: [contact('partner', 'support'), contact('penpal', 'chat')],
    fcmToken: 'push',
    marketBalance: 50,
    language: 'cz',
    rowPreferences: { showPhone: false, soldCategories: ['motor'] },
  },
  colleague: {},
  manager: { role: 'Manager Zespołu' },
  assistant: {},
  planner: {},
  substitute: {},
  director: { orgId: 'head', strukturaId: 'north' },
  partner: { orgId: 'other', externalContacts: [contact('agent', 'support')] },
  stranger: { orgId: 'other', role: 'Manager Zespołu' },
  solo: { orgId: 'individual', role: 'Administrator Systemu' },
  penpal: { orgId: 'individual', externalContacts: [contact('agent', 'chat')] },
  owner: { orgId: 'head', role: 'Administrator Systemu' },
  blocked: { isBlocked: true, role: 'Manager Zespołu' },
  inactive: { smsActivationCode: 'due' },
  unguarded: { orgId: 'strict' },
}

/**
 * What differs from a plain session. `visitor` has no profile: his session carries the owner's uid
 * and e-mail, with a visit to the agent that never runs out.
 */
const sessions: Record<string, Partial<Session>> = {
  inactive: { emailVerified: false },
  /** The super administrator inside the agent's account. */
  visitor: { uid: 'owner', email: mail('owner'), visit: { uid: 'agent', email: mail('agent'), until: Infinity } },
}

/**
 * `newcomer` is signed in but has no profile, and `visitor` exists only as a session, so neither
 * comes from the keys of `profiles`.
 */
export const everybody = [...Object.keys(profiles), 'newcomer', 'visitor']
/**
 * Leaves out a blocked account, an unverified e-mail, a missing profile, and `unguarded`, whose
 * office requires a second factor that a plain session lacks.
 */
export const inGoodStanding = everybody.filter(
  (name) => !['blocked', 'inactive', 'unguarded', 'newcomer'].includes(name),
)

/**
 * Three layers, the later winning: the plain session, the person's entry in `sessions`, then the
 * changes of the test. `sessionOf('visitor')` keeps the id `visitor` but gets the uid `owner`.
 */
export function sessionOf(name: string, changes: Partial<Session> = {}): Session {
  const plain = { id: name, uid: name, email: mail(name), emailVerified: true, hasSecondFactor: false, visit: null }
  // `signedInAt` is taken anew at each call, so a session counts as just begun unless a test
  // passes an older time in `changes`.
  return { ...plain, signedInAt: Date.now(), expiresAt: Infinity, isEnded: false, ...sessions[name], ...changes }
}

/**
 * Turns a list of scopes into a map: `['calendar', 'notes']` becomes `{ calendar: true, notes:
 * true }`. A scope that was not given is absent, not false, and an empty list gives an empty map.
 * `more` comes last and may replace any field, `status` and `scope` included.
 */
export function delegation(assistant: string, scopes: string[], more: Data = {}): Data {
  return {
    bossUid: 'agent',
    bossEmail: mail('agent'),
    assistantUid: assistant,
    assistantEmail: mail(assistant),
    bossName: 'agent',
    assistantName: assistant,
    orgId: 'biuro',
    createdAt: '2026-01-01',
    createdBy: mail('agent'),
    status: 'active',
    scope: Object.fromEntries(scopes.map((scope) => [scope, true])),
    ...more,
  }
}

/**
 * Ownership is written by uid and by e-mail, since some rules compare one and some the other. A
 * record that changes hands must replace both, as `klienci/bought` does.
 */
export const ofAgent = { agentUid: 'agent', agentEmail: mail('agent'), orgId: 'biuro' }

/**
 * Stands both in the history of every record made from `client` and in `recent_histories/kept`, so
 * a change here reaches both. Its text mentions an illness.
 */
export const firstEntry = {
  id: 'h1',
  type: 'meeting',
  date: '2026-01-05T10:00:00.000Z',
  content: 'Po spotkaniu: choruje na serce',
  user: mail('agent'),
}

/**
 * The template for most records in `klienci`; each of those overrides only what makes it a case of
 * its own. The surname also stands in the meeting's `leadName` and `notes`, so a copy that blanks
 * only `name` still gives it away. The meeting lies far in the future and will not become a past
 * one while the tests are in use.
 */
const client = {
  ...ofAgent,
  name: 'Anna Kowalska',
  companyName: 'Urząd Miasta',
  phone: '601234567',
  status: 'Kontakt',
  stickyNote: 'Dzwonić rano',
  history: [firstEntry],
  meetings: [
    {
      id: 'm1',
      date: '2099-01-05',
      time: '10:00',
      topic: 'Spotkanie',
      notes: 'U Kowalskich',
      leadName: 'Anna Kowalska',
    },
  ],
  documents: [{ id: 'd1', name: 'dowod.pdf' }],
}

/**
 * The owner of an entry is known only by the e-mail in `user`; there is no uid to fall back on.
 */
const calendarEntry = { user: mail('agent'), orgId: 'biuro', date: '2026-02-01', time: '09:00', topic: 'Lekarz' }
const fromAgent = { senderEmail: mail('agent'), orgId: 'biuro', read: false }
/**
 * The agent is both the one concerned and the one who called. `call_events/ofAssistant` replaces
 * both addresses, and `leadId` is left for each record to give.
 */
const call = { orgId: 'biuro', agentEmail: mail('agent'), performedBy: mail('agent') }
/**
 * The least that a record about a person needs to be found by office or by uid. The other required
 * fields of those collections are missing, so it serves for seeding as the server, not as a valid
 * client write.
 */
const aboutAgent = { orgId: 'biuro', agentUid: 'agent' }

/**
 * Belongs to the client `private` unless a record says otherwise. The variants cover a shared
 * client, no client at all, and a deadline already done.
 */
const deadline = {
  orgId: 'biuro',
  ownerUid: 'agent',
  ownerEmail: mail('agent'),
  leadId: 'private',
  date: '2026-03-01',
  status: 'active',
  remindersSent: [14],
}

/**
 * A complete claim with every list and date present, even if empty. Hints about health stand in
 * several places: `podrodzaj`, `miejsce`, and the `polisa` of a payout. `szkody/flood` replaces
 * only the client, the kind, `osobowa` and the consent, so the other texts, the place among them,
 * carry over.
 */
export const claim = {
  ...ofAgent,
  leadId: 'plain',
  leadName: 'Anna Kowalska',
  rodzaj: 'powazne_zachorowanie',
  podrodzaj: 'nowotwór',
  osobowa: true,
  dataZdarzenia: '2026-01-05',
  miejsce: 'Centrum Onkologii',
  opis: '',
  poszkodowany: null,
  polisy: [],
  towarzystwo: 'PZU',
  numerSzkodyTU: '',
  dataZgloszeniaTU: '',
  kanalZgloszenia: '',
  dataWyjasnienia: '',
  dataDecyzji: '',
  dataReklamacji: '',
  ocKomunikacyjne: false,
  dniNaZgloszenie: 0,
  tryb: '',
  trybPowod: '',
  status: 'robocza',
  coTeraz: { k: '', pl: '', zmienne: {} },
  przewodnik: [],
  braki: [{ id: 'wypis', wymagany: true, dokumentId: '' }],
  terminy: [],
  kwoty: { zadana: 0, wyplacona: 0, doplata: 0, waluta: 'PLN' },
  wyplaty: [{ data: '2026-02-01', kwota: 0, opis: '', polisa: 'p0:Onkologii' }],
  ostatniaWyplata: '',
  zgodaMedyczna: {
    jest: true,
    data: '2026-01-06',
    zakres: '',
    zrodlo: 'oswiadczenie_agenta',
    wersjaTekstu: '',
    kto: 'agent',
  },
  partner: null,
  zgodaNaPrzekazanie: null,
  przekazaniaHistoria: [],
  zrodlo: 'kreator',
  portfelRef: null,
  createdAt: '2026-01-06T10:00:00.000Z',
  createdBy: 'agent',
  updatedAt: '2026-01-06T10:00:00.000Z',
  zamknietoAt: '',
  deleted: false,
  usunacDanePo: '',
}

/**
 * The only step in the history of the sample candidate; a test that adds steps can check that this
 * one is still there unchanged.
 */
export const firstStep = { kiedy: '2026-01-05T10:00:00.000Z', kto: 'system', co: 'Zgłoszenie przez stronę' }
/**
 * Two characters repeated sixteen times, so a code of 32 characters. It serves as the document's
 * id in `rekrutacja_strony`, so whoever has the code has the path.
 */
export const offerCode = 'a1'.repeat(16)

/**
 * Has no `assistantUid`, because the records differ in just that: one names an assistant, while
 * the others hold null, which leaves the task open to more than one person. The taken one also
 * fills `claimedBy`.
 */
const order = { bossUid: 'agent', status: 'open', messages: [], createdAt: '2026-01-05', claimedBy: null }
/**
 * An outsider who has not voted yet. He has no account in this world, so the token and his address
 * are all that tells him apart.
 */
const voter = { token: 'secret', name: 'Anna', email: 'anna@example.com', votes: {}, respondedAt: null }
/**
 * Leaves out `invitesSentAt`, which every poll below must add: null before the invitations go out,
 * a date afterwards.
 */
const poll = {
  ...{ orgId: 'biuro', ownerUid: 'agent', createdBy: mail('agent') },
  ...{ createdAt: '2026-01-05', status: 'open', participants: [voter] },
}

/**
 * A function, so that the support grant is reckoned when a world is opened: it expires 300,000 ms,
 * or five minutes, later. The other dates are fixed; the substitute's delegation, for instance,
 * ended in 2020 and is expired in every run. Ids refer to one another, as `leadLoans/lent_partner`
 * does to `klienci/lent`, so renaming a record means following its references. Some point at
 * nobody on purpose of the case: `gone` and `deleted` have no profile.
 */
function records(): Record<string, Data> {
  return {
    config: { pilotSzkody: { biura: ['biuro', 'other'], konta: [mail('agent'), mail('solo')] } },
    'artifacts/ubahw-mpi-vurb/public/dev_board_data': {},
    'organizations/biuro': {
      strukturaId: 'north',
      ownerEmail: mail('manager'),
      apiKey: 'secret',
      apiKeyKoniec: 'cret',
      status: 'deletion_requested',
    },
    'organizations/other': {
      ownerEmail: mail('gone'),
      politykaStruktury: { ochronaNazwisk: true, dodawanieAgentow: 'dyrektor' },
    },
    'organizations/strict': { require2FA: true },
    'struktury/north': { biura: ['biuro'], biuroDyrektora: 'head' },
    'delegations/agent_assistant': delegation('assistant', ['calendar', 'notes', 'clients']),
    'delegations/agent_planner': delegation('planner', ['calendar'], { intake: 'selected' }),
    'delegations/agent_substitute': delegation('substitute', ['clients'], { temporary: true, expiresAt: '2020-01-01' }),
    [`delegations_by_email/${mail('agent')}__assistant`]: delegation('assistant', []),
    'support_access/agent': { grantedAt: new ServerTime(Date.now()), expiresAt: new ServerTime(Date.now() + 300_000) },
    'support_access_log/entry': { targetUid: 'agent' },
    'login_history/entry': { orgId: 'biuro', email: mail('agent') },
    'users_prywatne/agent': { supportPin: '123-456' },
    'account_state/recruit': { createdBy: 'manager', email: mail('recruit') },
    'account_state/imposed': { createdBy: 'stranger', email: mail('imposed') },
    'audit_logs/entry': { orgId: 'biuro' },
    'D/system_announcements/news': {},
    'D/guide_progress/agent': {},
    'D/tester_feedback/agent': {},
    'users/agent/diagramSaves/tree': { createdAt: 1 },
    'users/agent/drawioSaves/process': { updatedAt: 1 },
    'logo_biura/biuro': {},

    'klienci/plain': { ...client, polecajacyId: 'jan', polecenieId: 'ofPlain' },
    'klienci/private': { ...client, secretariatMode: 'private' },
    'klienci/shared': { ...client, secretariatMode: 'shared' },
    'klienci/lent': {
      ...client,
      secretariatMode: 'private',
      supporterEmail: mail('partner'),
      isSupportActive: true,
      policies: [{ id: 'home' }],
    },
    'klienci/returned': {
      ...client,
      secretariatMode: 'private',
      supporterEmail: mail('partner'),
      isSupportActive: false,
    },
    'klienci/sold': { ...client, status: 'Polisa sprzedana' },
    'klienci/sample': { ...client, name: 'Anna Przykładowa', phone: '000 000 001', isDemo: true },
    'klienci/waiting': { name: 'Jan Nowak', orgId: 'biuro', agentUid: '', agentEmail: '' },
    'klienci/bought': {
      ...client,
      agentUid: 'partner',
      agentEmail: mail('partner'),
      orgId: 'other',
      originalOwnerId: 'colleague',
    },
    'klienci/orphan': { agentUid: 'deleted', agentEmail: mail('solo'), orgId: 'individual' },
    'recent_histories/kept': { ...ofAgent, status: 'Kontakt', history: [firstEntry] },
    'former_sales/moved_agent': { orgId: 'biuro', seller: 'agent' },
    'former_sales/purchase_agent': { orgId: 'biuro', seller: 'agent', atExchange: true },
    'leadLoans/lent_partner': { leadId: 'lent', ownerUid: 'agent', helperUid: 'partner', status: 'active' },
    'consents/given': { leadId: 'private', email: 'anna@example.com', orgId: 'biuro' },
    'call_events/own': { ...call, leadId: 'plain' },
    'call_events/ofNobody': { ...call, leadId: 'forgotten' },
    'call_events/ofFormerHolder': { ...call, orgId: 'strict', leadId: 'x' },
    'call_events/ofAssistant': { ...call, agentEmail: mail('assistant'), performedBy: mail('assistant'), leadId: 'x' },
    'D/invitations/open': {
      type: 'new_contact',
      senderUid: 'solo',
      senderEmail: mail('solo'),
      recipientEmail: mail('agent'),
      accessLevel: 'chat',
      status: 'pending',
    },

    'D/tasks/task': { assignedTo: mail('agent') },
    'D/personal_notes/note': { user: mail('agent') },
    'D/kalendarz_ogolny/entry': { ...calendarEntry, participants: [mail('colleague')] },
    'D/kalendarz_ogolny/invitation': {
      ...calendarEntry,
      user: mail('manager'),
      participants: [mail('agent'), mail('colleague')],
      notes: 'Rozmowa o podwyżce',
    },
    'D/kalendarz_ogolny/hidden': { ...calendarEntry, hideFromSecretariat: true, notes: 'Kardiolog' },

    'D/messages/private': { ...fromAgent, recipientEmail: mail('partner') },
    'D/messages/office': { ...fromAgent, recipientEmail: 'all' },
    'D/messages/company': {
      senderEmail: 'x',
      recipientEmail: 'firma',
      strukturaId: 'north',
      biuraStruktury: ['biuro'],
    },
    'D/typing_status/typing': { from: mail('agent'), to: mail('partner') },
    [`D/presence/${mail('agent')}`]: { orgId: 'biuro' },
    [`D/presence/${mail('solo')}`]: { orgId: 'individual' },
    'mail_queue/mail': { agentId: 'agent', createdBy: mail('assistant'), status: 'sent' },
    'mail_agent_settings/agent': {},
    'mail_templates_agents/agent_WELCOME': {},
    'mail_saved_templates/saved': { ownerId: 'agent' },
    'mail_assets_agents/image': { ownerId: 'agent' },
    'unsubscribed_emails/anna@example.com': {},

    'szkody/illness': claim,
    'szkody/illness/zdarzenia/opened': { typ: 'utworzona', kto: 'agent', meta: { status: 'robocza', rodzaj: 'nnw' } },
    'szkody/illness/dokumenty/letter': { rodzaj: 'korespondencja' },
    'szkody/illness/medyczne/opis': { typ: 'opis', opis: 'Operacja serca' },
    'szkody/illness/medyczne/scan': { typ: 'dokument', nazwa: 'wypis.pdf' },
    'szkody/flood': { ...claim, leadId: 'private', rodzaj: 'mieszkanie_dom', osobowa: false, zgodaMedyczna: null },
    'hard_deadlines/deadline': deadline,
    'hard_deadlines/ofShared': { ...deadline, leadId: 'shared' },
    'hard_deadlines/ofNobody': { ...deadline, leadId: null },
    'hard_deadlines/closed': { ...deadline, leadId: null, status: 'done' },

    'secretariat_requests/asked': {
      ...{ bossUid: 'agent', assistantUid: 'assistant', status: 'open', messages: [] },
      ...{ assistantEmail: mail('assistant'), createdAt: '2026-01-05', kind: 'decision' },
    },
    'secretariat_requests/left': {
      ...{ bossUid: 'agent', assistantUid: 'substitute', status: 'open', messages: [] },
      ...{ assistantEmail: mail('substitute'), createdAt: '2019-12-30', kind: 'decision' },
    },
    'secretariat_requests/decided': { bossUid: 'agent', assistantUid: 'assistant', status: 'approved', messages: [] },
    'office_tasks/hers': { ...order, assistantUid: 'assistant' },
    'office_tasks/anyones': { ...order, assistantUid: null },
    'office_tasks/taken': { ...order, assistantUid: null, claimedBy: mail('planner'), seenAt: '2026-01-05' },
    'office_recurring/weekly': { bossUid: 'agent', assistantUid: null, active: true },
    'office_documents/form': { orgId: 'biuro', ownerUid: 'agent', status: 'draft' },
    'office_documents/sent': { orgId: 'biuro', ownerUid: 'agent', status: 'sent' },
    'office_knowledge/answer': { orgId: 'biuro', createdBy: mail('agent'), uses: 0 },
    'office_inbound/call': { orgId: 'biuro', bossUid: 'agent', createdAt: '2026-01-05', createdBy: mail('assistant') },
    'office_inbound/ofFormerHolder': { orgId: 'biuro', createdAt: '2026-01-05', createdBy: mail('solo') },
    'office_inbound/ofSolo': { orgId: 'individual', createdAt: '2026-01-05', createdBy: mail('solo') },
    'office_knowledge/ofFormerHolder': { orgId: 'biuro', createdBy: mail('solo'), uses: 0 },
    'office_polls/poll': { ...poll, invitesSentAt: null },
    'office_polls/ofFormerHolder': { ...poll, createdBy: mail('solo'), ownerUid: 'gone', invitesSentAt: null },
    'office_polls/invited': { ...poll, invitesSentAt: '2026-01-05' },
    'office_goals/goal': { orgId: 'biuro', personEmail: mail('assistant'), createdBy: mail('agent') },
    'office_goals/ofFormerHolder': { orgId: 'biuro', personEmail: mail('assistant'), createdBy: mail('solo') },
    'absences/holiday': { orgId: 'biuro', userUid: 'assistant', to: '2026-01-09' },
    'D/dev_boards/biuro': { epics: [], tasks: [], staticNotes: [] },
    'D/dev_boards/solo_solo': { epics: [], tasks: [], staticNotes: [] },

    'users/agent/trenerSessions/talk': { createdAt: '2026-01-05', leadId: 'plain' },
    'users/agent/suflerLive/current': { cleared: false, leadId: 'plain' },

    'D/owu_products/home': { name: 'Dom', company: 'PZU' },
    'D/owu_products/home/wersje/v1': {},
    'D/owu_products/home/parametry/aktualne': {},
    'D/owu_products/home/files/pdf/pages/1': {},
    'D/owu_products/home/chunks/c1': {},
    'D/owu_products/_zmiany/lista/found': { status: 'nowa' },
    'D/owu_index/home/tokens/pozar/postings/c1': {},
    'D/legal_acts/kc': {},
    'D/legal_acts/kc/chunks/art-805': {},
    'D/legal_index/kc/tokens/skladka/postings/art-805': {},

    'polecajacy/jan': { ...ofAgent, imie: 'Jan', nazwisko: 'Nowak', telefon: '+48601100200', kod: 'secret' },
    'polecajacy/ofSolo': { agentUid: 'solo', orgId: 'individual', imie: 'Ewa' },
    'polecenia/ofPlain': {
      ...{ ...ofAgent, polecajacyId: 'jan', leadId: 'plain' },
      ...{ klient: { imie: 'Anna', inicjal: 'K' }, warunki: { typ: 'kwota_za_kontakt' } },
    },
    'umowy_polecajacych/v1': { orgId: 'biuro', agentUid: '', tresc: '', wersja: 1 },
    'panel_requests/asked': { ...ofAgent, leadId: 'plain', status: 'nowa' },

    'wglad_dyrektora/visit': { orgId: 'biuro' },
    'uprawnienia_agentow/agent': aboutAgent,
    'rozmowy_1na1/talk': aboutAgent,
    'podsumowania_tygodnia/agent_2026-W01': { ...aboutAgent, tydzien: '2026-W01' },
    'notatki_menadzera/agent': aboutAgent,
    'notatki_menadzera/manager': { orgId: 'biuro', agentUid: 'manager' },
    'pochwaly/praise': aboutAgent,
    'kandydaci/candidate': { orgId: 'biuro', etap: 'nowy', historia: [firstStep], usunacPo: '2026-07-05' },
    [`rekrutacja_strony/${offerCode}`]: { orgId: 'biuro', tytul: 'Agent', aktywna: true },
    'rekrutacja_logo/biuro': {},
    'recruitment_templates/biuro': {},
    'cele_sprzedazy/agent_2026-01': {
      ...aboutAgent,
      ...{ typ: 'agent', miesiac: '2026-01', skladka: 100, ustawil: 'manager' },
    },
    'cele_sprzedazy/colleague_2026-01': {
      ...{
        orgId: 'biuro',
        agentUid: 'colleague',
        typ: 'agent',
        miesiac: '2026-01',
        skladka: 100,
        ustawil: 'colleague',
      },
    },
    'cele_sprzedazy/org_biuro_2026-01': { orgId: 'biuro', agentUid: null, typ: 'biuro', miesiac: '2026-01' },
    'quarantine/lead': { buyerUid: 'agent', leadId: 'plain', status: 'KUPIONY', price: 50 },
    'unknown_collection/anything': {},
  }
}

/** `D/` stands for the app's data path, and `config` for the switchboard. */
export function pathOf(text: string): Path {
  // Compared with the whole text, before it is split, so only the bare word means the switchboard.
  if (text === 'config') return systemConfigPath()
  const segments = text.split('/')
  // `D/tasks/task` becomes `dataPath('tasks', 'task')`, while `klienci/plain` is simply split into
  // its two segments.
  return segments[0] === 'D' ? dataPath(...segments.slice(1)) : segments
}

/**
 * The handle that a test holds. It prepares and inspects through `documents`, tries things through
 * `as`, and has to call `close` at the end, or the database made for it remains.
 */
export interface SampleWorld {
  /**
   * The server's own access. A success here says nothing about what a person may do; that takes
   * `as`.
   */
  documents: Documents
  /** With the rights that the person has at this moment. */
  as(name: string, session?: Partial<Session>): Promise<Documents>
  /** Does the work that is queued for a job which needs nothing but the documents. */
  work(job: string): Promise<void>
  close(): Promise<void>
}

/**
 * Every call makes a database of its own, so tests that open separate worlds cannot disturb each
 * other's records. The store has to exist before the seeding, and the seeding is complete before
 * the handle is returned.
 */
export async function openSampleWorld(): Promise<SampleWorld> {
  const database = await emptyDatabase()
  const store = await openDocumentStore({ pool: database.pool, layouts: collectionLayouts, followers: allFollowers })
  const documents = store.asServer
  // People and records go in as one batch through the server's access, which is why records that
  // no client could write in this form can be seeded.
  await documents.batch((batch) => {
    // Only names from `profiles` get a user document; `newcomer` and `visitor` are left without
    // one.
    for (const [name, fields] of Object.entries(profiles)) {
      // The person's own fields come last and replace the defaults: `director` ends up in `head`,
      // not in `biuro`, but keeps the default role.
      batch.set(userPath(name), {
        name,
        email: mail(name),
        role: 'Doradca',
        orgId: 'biuro',
        phone: '600100200',
        ...fields,
      })
    }
    for (const [path, record] of Object.entries(records())) batch.set(pathOf(path), record)
  })
  // Goes through the pool instead of the batch, because postings of the terms have a table of
  // their own. The ids match the chunk `c1` seeded beneath the product `home`.
  await addPostings(database.pool, 'home', 'c1', ['pozar'])
  return {
    documents,
    // The caller is worked out anew at each call and not refreshed later. After changing a profile
    // or a delegation, a test has to call `as` again to see the new rights. `countSearch` always
    // agrees, so the limit on searches is never reached here.
    as: async (name, session) =>
      store.as(await callerOf(sessionOf(name, session), { documents, countSearch: async () => true })),
    async work(job) {
      // The queue is read once. Work that the job itself queues while running waits for another
      // call of `work`.
      const queued = await documents.list<QueuedWork>([jobQueueCollection], [where('job', '==', job)])
      // One after another, so a later entry sees what the earlier ones wrote.
      for (const { id, payload } of queued) {
        // The entry is removed before its work is done. If the work throws, that entry is gone,
        // the ones after it stay queued, and the error reaches the test.
        await documents.delete([jobQueueCollection, id])
        // The cast hides that `documents` is the only service present; a job that reaches for
        // another finds undefined. A job without a `work` function does nothing, yet its entries
        // are still removed.
        await allJobs[job].work?.({ ...({ documents } as Services), now: new Date(), payload })
      }
    },
    // The store works over the pool of this database, so it is closed before the database is
    // dropped.
    async close() {
      await store.close()
      await database.drop()
    },
  }
}

/** False when the attempt is refused for want of a right; any other failure is thrown. */
export async function isPermitted(attempt: Promise<unknown>): Promise<boolean> {
  // The promise has already been started by the caller, so an attempt that is permitted really
  // changes the world, and a later check in the same test sees its effects.
  try {
    // Awaited inside the `try`; if the promise were merely returned, its rejection would pass the
    // `catch` by.
    await attempt
    return true
  } catch (error) {
    // Recognised by the code alone, not by the message or the class of the error.
    if ((error as { code?: string }).code === 'permission-denied') return false
    // A mistyped path or a record of the wrong shape must not pass for a refusal, or a test that
    // expects one would succeed for the wrong reason.
    throw error
  }
}

/** A list of names, in which "admin" stands for the super administrator both outside and inside a support session. */
export function people(names: string): string[] {
  // `people('manager, admin')` gives `['manager', 'owner', 'visitor']`. Anything that is not a
  // word character separates names, and an empty text gives an empty list. The result is sorted,
  // so the list it is compared with must be sorted too. Only the first `admin` is replaced, so it
  // should be named once.
  return (names.replace('admin', 'owner visitor').match(/\w+/g) ?? []).toSorted()
}

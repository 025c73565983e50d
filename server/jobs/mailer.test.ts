import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { ServerTime, where } from '@/core/database/documents'
import { newId } from '@/core/database/ids'
import { makeHistoryEntry } from '@/core/leads/leadHistory'
import { dataPath, leadPath, messagesCollection, unsubscribedEmailsCollection, userPath } from '@/core/database/paths'
import type { LeadFields } from '@/core/records/lead'
import type { MailQueueItem } from '@/core/records/messages'
import { warsawClock, warsawDateInDays } from '@/core/time/today'
import { warsawMoment } from '@/core/time/warsawMoment'
import { type Mail, ProviderFailure } from '../providers/contract'
import { startTestServer, type TestPerson, type TestServer } from '../testing/startTestServer'
import { jobQueueCollection, type QueuedWork } from './frame/enqueue'
import mailer from './mailer'

let server: TestServer
let agent: TestPerson
let sent: Mail[]
let people = 0
let isMailServerDown = false

beforeAll(async () => {
  const send = async (mail: Mail) => {
    if (isMailServerDown) throw new ProviderFailure('down', true)
    if (mail.to.startsWith('bounce')) throw new ProviderFailure('no such mailbox')
    return String(sent.push(mail))
  }
  const settings = { LIMIT_MAILS_PER_DAY: '2', LIMIT_LETTERS_PER_DAY: '3' }
  server = await startTestServer({ settings, providers: { email: { send } } })
})
beforeEach(async () => {
  sent = []
  agent = await server.addPerson(`agent${people++}`)
})
afterAll(() => server.close())

function mailFrom({ email, uid }: TestPerson) {
  const template = {
    subject: 'A',
    subjectB: 'Witaj {{imie}}',
    blocks: [{ type: 'text', content: 'Dzień dobry {{imie}}' }],
  }
  const sender = { from: email, agentId: uid, agentEmail: email, agentName: 'Joanna' }
  const mail = { to: 'ewa+1@example.com', recipientName: 'Ewa <b>', scenario: 'MARKETING', template, status: 'pending' }
  return { ...sender, ...mail }
}

function queue(fields: Partial<MailQueueItem> = {}): Promise<string> {
  return server.documents.add(['mail_queue'], { ...mailFrom(agent), ...fields })
}
const stored = (id: string) => server.documents.find<MailQueueItem>(['mail_queue', id])

test('a campaign mail is filled in, notes its opening, and its link ends further campaigns', async () => {
  const id = await queue({ subjectVariant: 'B', to: 'leaver+1@example.com' })
  await server.jobs.workQueue()
  expect(sent).toMatchObject([{ subject: 'Witaj Ewa <b>', replyTo: agent.email }])
  expect(sent[0].html).toContain('Dzień dobry Ewa &lt;b&gt;')

  await fetch(/src="([^"]+\.gif)"/.exec(sent[0].html)![1])
  expect(await stored(id)).toMatchObject({ status: 'sent', opened: true })

  const link = new URL(sent[0].headers!['List-Unsubscribe'].slice(1, -1))
  await server.call(null, 'wypiszZMailingu', Object.fromEntries(link.searchParams))
  const later = [
    await queue({ to: 'Leaver+1@example.com' }),
    await queue({ to: 'leaver+1@example.com', scenario: 'SECRETARIAT_QUICK' }),
  ]
  await server.jobs.workQueue()
  expect(await Promise.all(later.map(stored))).toMatchObject([{ status: 'error' }, { status: 'sent' }])
})

const noon = Date.parse('2026-03-02T12:00:00Z')
test.each<[string, Partial<MailQueueItem>, number]>([
  ['confirmed on the phone and the laptop at one moment', {}, 1],
  ['sent again from the same page', { page: 'phone' }, 2],
  ['sent again later', { createdAt: new ServerTime(noon + 90_000) }, 2],
  ['sent with another text', { template: { subject: 'B' } }, 2],
])('a campaign that is %s reaches a client as often as it is meant to', async (_, second, times) => {
  const own = { agentUid: agent.uid, agentEmail: agent.email, orgId: 'biuro', deleted: false }
  const leadId = await server.documents.add(['klienci'], { ...own, email: 'ewa+1@example.com' })
  await queue({ leadId, page: 'phone', createdAt: new ServerTime(noon) })
  await queue({ leadId, page: 'laptop', createdAt: new ServerTime(noon + 900), ...second })
  await server.jobs.workQueue()
  expect(sent).toHaveLength(times)
  expect(await server.documents.count(['mail_queue'], [where('leadId', '==', leadId)])).toBe(times)
})

test('a campaign leaves out whoever has refused, also at an address that stands on another card', async () => {
  const add = (id: string, email: string, zgoda: boolean) =>
    server.documents.set(leadPath(id), { email, agentUid: agent.uid, orgId: 'biuro', zgodaKontakt: { zgoda } })
  await add('refused', 'Home@example.com', false)
  await add('son', 'home@example.com', true)
  await add('moved', 'new@example.com', false)
  await add('wife', 'hers@example.com, both@example.com', true)
  await add('husband', 'both@example.com', true)
  await server.documents.set([unsubscribedEmailsCollection, 'hers@example.com'], {})
  const ids = [
    await queue({ to: 'home@example.com', leadId: 'son' }),
    await queue({ to: 'home@example.com' }),
    await queue({ to: 'old@example.com', leadId: 'moved' }),
    await queue({ to: 'home@example.com', leadId: 'refused', scenario: 'SECRETARIAT_QUICK' }),
    await queue({ to: 'both@example.com', leadId: 'wife' }),
  ]
  await server.jobs.workQueue()
  const mails = await Promise.all(ids.map(stored))
  expect(mails.map((mail) => mail?.status)).toEqual(['error', 'error', 'error', 'sent', 'sent'])
})

test('whoever has left the mailings gets none at a new address, however it comes onto his card', async () => {
  const own = { agentUid: agent.uid, agentEmail: agent.email, orgId: 'biuro', deleted: false }
  const changes = {
    atOnce: ['left@example.com', 'new@example.com'],
    inSteps: ['left@example.com', '', 'new2@example.com'],
    withSlip: ['left@example.com', 'lefft@example.com', 'new3@example.com'],
  }
  await server.documents.set([unsubscribedEmailsCollection, 'left@example.com'], {})
  await server.documents.set(leadPath('other'), { ...own, email: 'other@example.com' })
  const asAgent = await server.documentsOf(agent)
  for (const [id, [first, ...later]] of Object.entries(changes)) {
    await server.documents.set(leadPath(id), { ...own, email: first })
    for (const email of later) await asAgent.update(leadPath(id), { email })
    await expect(asAgent.update(leadPath(id), { leftMailingsAt: null })).rejects.toThrow()
    const to = later.at(-1)!
    // Typed, or under another client's name, it reaches the same person.
    const ids = [await queue({ to, leadId: id }), await queue({ to }), await queue({ to, leadId: 'other' })]
    await server.jobs.workQueue()
    expect((await Promise.all(ids.map(stored))).map((mail) => mail?.status)).toEqual(['error', 'error', 'error'])
  }
})

test('a client is not out of the mailings because a stranger at his mistyped address has left them', async () => {
  const own = {
    agentUid: agent.uid,
    agentEmail: agent.email,
    orgId: 'biuro',
    name: 'Teresa Kłos',
    phone: '601 222 999',
  }
  await server.documents.set([unsubscribedEmailsCollection, 'teresa.klso@example.com'], {})
  await server.documents.set(leadPath('twin'), { ...own, deleted: true, email: 'teresa.klso@example.com' })
  await server.documents.set(leadPath('mistyped'), { ...own, deleted: false, email: 'teresa.klso@example.com' })
  const asAgent = await server.documentsOf(agent)
  await asAgent.update(leadPath('mistyped'), { email: 'teresa.klos@example.com' })
  const ids = [
    await queue({ to: 'teresa.klos@example.com', leadId: 'mistyped' }),
    await queue({ to: 'teresa.klso@example.com', leadId: 'mistyped' }),
  ]
  await server.jobs.workQueue()
  expect((await Promise.all(ids.map(stored))).map((mail) => mail?.status)).toEqual(['sent', 'error'])
})

test('what was planned in the name of whoever is switched off by then stays here, and says why', async () => {
  const id = await queue({ scheduledAt: new ServerTime(Date.now() + 60_000) })
  await server.documents.update(userPath(agent.uid), { isBlocked: true })
  await server.jobs.workQueue(new Date(Date.now() + 120_000))
  expect(await stored(id)).toMatchObject({ status: 'error', notSentBecause: 'accountOff' })
})

test('a planned campaign reaches a client at the address that was put right since, and only once', async () => {
  const own = { agentUid: agent.uid, agentEmail: agent.email, orgId: 'biuro', deleted: false }
  const change = async (id: string, changes: object) => server.documents.update(leadPath(id), changes)
  const clients = ['corrected', 'wife', 'husband', 'handedOver']
  for (const id of clients) await server.documents.set(leadPath(id), { ...own, email: `${id}@example.com` })
  const template = { subject: 'Planned' }
  const scheduledAt = new ServerTime(Date.now() + 60_000)
  const ids: string[] = []
  for (const id of clients) ids.push(await queue({ to: `${id}@example.com`, leadId: id, template, scheduledAt }))
  await change('corrected', { email: 'right@example.com' })
  await change('husband', { email: 'wife@example.com' })
  await change('handedOver', { email: 'hidden@example.com', agentUid: 'colleague', agentEmail: 'c@example.com' })
  await server.jobs.workQueue(new Date(Date.now() + 120_000))
  expect(sent.map(({ to }) => to).sort()).toEqual(['right@example.com', 'wife@example.com'])
  expect(await Promise.all(ids.map(stored))).toMatchObject([
    { status: 'sent', to: 'right@example.com' },
    { status: 'sent', to: 'wife@example.com' },
    { status: 'error', to: 'husband@example.com' },
    { status: 'error', to: 'handedOver@example.com', notSentBecause: 'otherAdviser' },
  ])
})

test('whoever has left is not reached as a client who was entered anew, and his wife is', async () => {
  const own = { agentUid: agent.uid, agentEmail: agent.email, orgId: 'biuro', phone: '601 555 444' }
  await server.documents.set([unsubscribedEmailsCollection, 'jan@example.com'], {})
  const cards = {
    before: { name: 'Jan Wilk', email: 'jan@example.com', deleted: true, isSystemHidden: true },
    again: { name: 'Jan Wilk', email: 'jan.new@example.com' },
    hers: { name: 'Ewa Wilk', email: 'ewa@example.com' },
  }
  for (const [id, card] of Object.entries(cards))
    await server.documents.set(leadPath(id), { deleted: false, ...own, ...card })
  const ids = [
    await queue({ to: 'jan.new@example.com', leadId: 'again' }),
    await queue({ to: 'ewa@example.com', leadId: 'hers' }),
  ]
  await server.jobs.workQueue()
  expect((await Promise.all(ids.map(stored))).map((mail) => mail?.status)).toEqual(['error', 'sent'])
})

test.each([
  ['another address', '', '601 555 333'],
  ['the same address', 'dudek@example.com', '601 555 333'],
  ['an address alone', 'dudek@example.com', ''],
])('whom a colleague has entered with %s too is left out once he refuses, until he agrees again', async (...card) => {
  const [, email, phone] = card
  const own = { agentUid: agent.uid, agentEmail: agent.email, orgId: 'biuro', phone: '601 555 333', deleted: false }
  const refusal = { zgoda: false, data: '2026-05-02T10:00:00.000Z' }
  const theirs = { ...own, agentUid: 'colleague', name: 'Dudek Wojciech', email, phone, zgodaKontakt: refusal }
  await server.documents.set(leadPath('theirs'), theirs)
  const answers = [
    undefined,
    { zgoda: true, data: '2026-05-01T10:00:00.000Z' },
    { zgoda: true, data: '2026-05-03T10:00:00.000Z' },
  ]
  const statuses = []
  for (const zgodaKontakt of answers) {
    const card = { ...own, name: 'Wojciech Dudek', email: 'dudek@example.com', ...(zgodaKontakt && { zgodaKontakt }) }
    await server.documents.set(leadPath('mine'), card)
    const id = await queue({ to: 'dudek@example.com', leadId: 'mine' })
    await server.jobs.workQueue()
    statuses.push((await stored(id))?.status)
  }
  expect(statuses).toEqual(['error', 'error', 'sent'])
  await server.documents.update(leadPath('theirs'), { name: 'Dudek', email: 'dudek@example.com' })
  const id = await queue({ to: 'dudek@example.com', leadId: 'mine' })
  await server.jobs.workQueue()
  expect((await stored(id))?.status).toBe('error')
})

test('a father’s refusal is not that of his son, who has his name and number', async () => {
  const own = { agentUid: agent.uid, agentEmail: agent.email, orgId: 'biuro', phone: '601 555 334', deleted: false }
  const refusal = { zgoda: false, data: '2026-05-02T10:00:00.000Z' }
  const father = { ...own, name: 'Jan Mazur', email: 'senior@example.com', birthdate: '1950-03-01' }
  await server.documents.set(leadPath('father'), { ...father, zgodaKontakt: refusal })
  const statuses = []
  for (const birthdate of ['', '1.03.1950', '1984-07-12']) {
    await server.documents.set(leadPath('son'), { ...father, email: 'junior@example.com', birthdate })
    const id = await queue({ to: 'junior@example.com', leadId: 'son' })
    await server.jobs.workQueue()
    statuses.push((await stored(id))?.status)
  }
  expect(statuses).toEqual(['error', 'error', 'sent'])
})

test.each(['a@example.com, b@example.com', 'bounce@example.com'])('a mail to %s ends as an error', async (to) => {
  const id = await queue({ to })
  await server.jobs.workQueue()
  expect([sent, (await stored(id))?.status]).toEqual([[], 'error'])
})

test('a letter that waits follows the client: not to an address that he gave up, nor from whom he left', async () => {
  const later = { scheduledAt: new ServerTime(Date.now() + 3_600_000) }
  const chief = await server.addPerson(`chief${people}`, { orgId: 'biuro', role: 'Manager Zespołu' })
  const own = { agentUid: agent.uid, agentEmail: agent.email, orgId: 'biuro', deleted: false }
  const add = async (id: string, sender = agent, mail: Partial<MailQueueItem> = {}) => {
    const email = `${id}@example.com`
    await server.documents.set(leadPath(id), { ...own, email, history: [] })
    return server.documents.add(['mail_queue'], { ...mailFrom(sender), to: email, leadId: id, ...later, ...mail })
  }
  const letter = { scenario: 'SECRETARIAT_QUICK' } as const
  const ids = [
    await add('same', agent, letter),
    await add('changed', agent, letter),
    await add('typed', agent, { ...letter, to: 'never-his@example.com' }),
    await add('archived'),
    await add('given'),
    await add('lent'),
    await add('watched', chief),
    await add('couple'),
  ]
  await server.documents.set(leadPath('husband'), { ...own, email: 'couple@example.com' })
  const given = { agentUid: 'other', agentEmail: 'other@kelvo.example' }
  await server.documents.update(leadPath('changed'), { email: 'new@example.com' })
  await server.documents.update(leadPath('archived'), { deleted: true })
  await server.documents.update(leadPath('given'), given)
  await server.documents.update(leadPath('couple'), given)
  await server.documents.update(leadPath('lent'), { ...given, supporterEmail: agent.email, isSupportActive: true })
  await server.jobs.workQueue(new Date(Date.now() + 3_700_000))
  const mails = await Promise.all(ids.map(stored))
  expect(mails.map((mail) => mail?.status)).toEqual(['sent', 'error', 'sent', 'error', 'error', 'sent', 'sent', 'sent'])
  const changed = await server.documents.find<LeadFields>(leadPath('changed'))
  expect(changed?.history).toMatchObject([{ content: expect.stringContaining('NIE WYSŁANO') }])
})

test("an assistant's planned letter needs her adviser's approval once she no longer serves him", async () => {
  const assistant = await server.addPerson(`assistant${people}`)
  const delegation = ['delegations', `${agent.uid}_${assistant.uid}`]
  const scope = { calendar: true, notes: true, clients: true, finance: false }
  const sides = { bossUid: agent.uid, bossEmail: agent.email, assistantUid: assistant.uid }
  await server.documents.set(delegation, { ...sides, assistantEmail: assistant.email, scope, status: 'active' })
  const write = (fields: Partial<MailQueueItem>) =>
    queue({ scenario: 'SECRETARIAT_QUICK', createdBy: assistant.email, ...fields })
  const inHour = { scheduledAt: new ServerTime(Date.now() + 3_600_000) }
  const approved = { scenario: 'SECRETARIAT_APPROVED', approvedBy: agent.email } as const
  const ids = [await write({}), await write(inHour), await write({ ...inHour, ...approved })]
  await server.jobs.workQueue()
  await server.documents.update(delegation, { status: 'revoked' })
  await server.jobs.workQueue(new Date(Date.now() + 3_700_000))
  const mails = await Promise.all(ids.map(stored))
  expect(mails.map((mail) => mail?.status)).toEqual(['sent', 'error', 'sent'])
})

test('a mail that a crash left half sent is not sent again', async () => {
  const id = await queue()
  await server.documents.set(['mail_claims', id], {})
  await server.jobs.workQueue()
  expect([sent, (await stored(id))?.status]).toEqual([[], 'error'])
})

test('mails that the mail server cannot take for now go out later, once', async () => {
  const inMinutes = (minutes: number) => new Date(Date.now() + minutes * 60_000)
  isMailServerDown = true
  const ids = [await queue(), await queue()]
  for (const hour of [0, 1, 2]) await server.jobs.workQueue(inMinutes(60 * hour))
  expect((await stored(ids[0]))?.status).toBe('pending')
  isMailServerDown = false
  await server.jobs.workQueue(inMinutes(180))
  await server.jobs.workQueue(inMinutes(240))
  expect(sent).toHaveLength(2)
})

test("when a letter cannot go out, its author is told, and the client's history no longer says that it did", async () => {
  const id = newId()
  const ala = await server.addPerson('ala')
  const sent = makeHistoryEntry('system', 'WYSŁANO E-MAIL', ala.email)
  const history = [id, 'other'].map((entry) => ({ ...sent, id: entry }))
  const owner = { agentUid: agent.uid, agentEmail: agent.email, createdBy: agent.email, orgId: 'biuro' }
  await server.documents.set(leadPath('ewa'), { ...owner, name: 'Ewa', history })
  const sides = { bossUid: agent.uid, bossEmail: agent.email, assistantUid: ala.uid, assistantEmail: ala.email }
  await server.documents.set(['delegations', 'ala'], { ...sides, scope: { notes: true }, status: 'active' })
  const letter = { scenario: 'SECRETARIAT_QUICK', to: 'bounce@example.com', leadId: 'ewa', createdBy: ala.email }
  await server.documents.set(['mail_queue', id], { ...mailFrom(agent), ...letter })
  await server.jobs.workQueue()
  const lead = await server.documents.find<LeadFields>(leadPath('ewa'))
  expect(lead?.history?.map(({ content }) => content)).toEqual(['WYSŁANO E-MAIL', 'NIE WYSŁANO: E-mail „A"'])
  const told = await server.documents.list(dataPath(messagesCollection), [where('leadId', '==', 'ewa')])
  expect(told).toMatchObject([{ recipientEmail: 'ala@kelvo.example', text: expect.stringContaining('„A"') }])
})

test("a letter that bears the id of somebody's note takes it out of no history", async () => {
  const note = { ...makeHistoryEntry('note', 'Skarga na agenta', 'manager@kelvo.example'), id: newId() }
  const owner = { agentUid: agent.uid, agentEmail: agent.email, orgId: 'biuro' }
  await server.documents.set(leadPath('complaining'), { name: 'Ewa', ...owner, history: [note] })
  const letter = { scenario: 'SECRETARIAT_QUICK', to: 'bounce@example.com', leadId: 'complaining' }
  const asAgent = await server.documentsOf(agent)
  await asAgent.set(['mail_queue', note.id], {
    ...{ ...mailFrom(agent), ...letter, inlineTemplate: true, consentDeclaredByAgent: true, createdBy: agent.email },
    scheduledAt: new ServerTime(Date.now() + 3_600_000),
  })
  await server.documents.update(leadPath('complaining'), { agentUid: 'other', agentEmail: 'other@kelvo.example' })
  await server.jobs.workQueue(new Date(Date.now() + 3_700_000))
  const lead = await server.documents.find<LeadFields>(leadPath('complaining'))
  expect(lead?.history?.map(({ content }) => content)).toContain('Skarga na agenta')
})

test("an assistant's letter that bears the id of her adviser's note takes it out of no history", async () => {
  const planner = await server.addPerson('planner')
  const note = { ...makeHistoryEntry('note', 'Tylko dla mnie', agent.email), id: newId() }
  const owner = { agentUid: agent.uid, agentEmail: agent.email, orgId: 'biuro' }
  await server.documents.set(leadPath('noted'), { name: 'Ewa', ...owner, history: [note] })
  const letter = { scenario: 'SECRETARIAT_POLL', to: 'bounce@example.com', leadId: 'noted', createdBy: planner.email }
  await server.documents.set(['mail_queue', note.id], { ...mailFrom(agent), ...letter })
  await server.jobs.workQueue()
  const lead = await server.documents.find<LeadFields>(leadPath('noted'))
  expect(lead?.history?.map(({ content }) => content)).toEqual([
    'Tylko dla mnie',
    expect.stringContaining('NIE WYSŁANO'),
  ])
})

test.each([
  ['Dzień dobry {{imie}},', 'Dzień dobry,'],
  ['Dzień dobry {{ Imię }},', 'Dzień dobry,'],
  ['{{name}}, mam dla Ciebie ofertę', 'Mam dla Ciebie ofertę'],
  ['Oferta dla Ciebie, {{imie}}!', 'Oferta dla Ciebie!'],
])('%j greets a reader without a first name with "%s"', async (subject, greeting) => {
  await queue({ recipientName: '', template: { subject, blocks: [{ type: 'text', content: subject }] } })
  await server.jobs.workQueue()
  expect(sent[0].subject).toBe(greeting)
  expect(sent[0].html).toContain(`>${greeting}<`)
})

test('a letter names its reader only so often, and briefly, in all its texts together', async () => {
  const block = { type: 'text', content: '{{imie}}'.repeat(150) } as const
  await queue({ recipientName: 'Ż'.repeat(2000), template: { subject: 'Dla {{imie}}', blocks: [block, block] } })
  await server.jobs.workQueue()
  const name = 'Ż'.repeat(100)
  expect(sent[0].subject).toBe(`Dla ${name}`)
  expect(sent[0].html?.match(/Ż+/g)?.join('').length).toBeLessThanOrEqual(200 * name.length)
})

test('a mail that only the local outbox keeps is not sent', async () => {
  const id = await queue()
  const settings = { ...server.settings, TEST_PROVIDERS: false }
  await mailer.work?.({ ...server, settings, now: new Date(), payload: { id } })
  expect(await stored(id)).toMatchObject({ status: 'error', hadNoMailServer: true })
})

test('a scheduled mail waits for its time', async () => {
  await queue({ scheduledAt: new ServerTime(Date.now() + 3_600_000) })
  await server.jobs.workQueue()
  expect(sent).toHaveLength(0)
  await server.jobs.workQueue(new Date(Date.now() + 3_601_000))
  expect(sent).toHaveLength(1)
})

test('what exceeds the daily limit of its kind waits', async () => {
  const scenarios = ['MARKETING', 'SECRETARIAT_QUICK'] as const
  const ids = scenarios.flatMap((scenario) => Array.from({ length: 4 }, () => queue({ scenario })))
  await Promise.all(ids)
  await server.jobs.workQueue()
  const mails = await Promise.all(ids.map(async (id) => stored(await id)))
  const waiting = mails.filter((mail) => mail?.status === 'pending')
  expect(waiting.map((mail) => mail?.scenario).sort()).toEqual(['MARKETING', 'MARKETING', 'SECRETARIAT_QUICK'])
  // Campaigns go on in the morning.
  const queued = await server.documents.list<QueuedWork>([jobQueueCollection], [where('account', '==', agent.uid)])
  const nine = warsawMoment(Date.parse(`${warsawDateInDays(1)}T09:00Z`))
  expect(queued.filter(({ runAt }) => runAt === nine)).toHaveLength(2)
})

test('a planned campaign goes on at its own hour', async () => {
  const planned = Date.now() - 3_600_000
  await Promise.all(Array.from({ length: 3 }, () => queue({ scheduledAt: new ServerTime(planned) })))
  await server.jobs.workQueue()
  const queued = await server.documents.list<QueuedWork>([jobQueueCollection], [where('account', '==', agent.uid)])
  expect(queued.map(({ runAt }) => warsawClock(runAt))).toEqual([warsawClock(planned)])
})

test('a text keeps its formatting and its honest links, and nothing that could run', async () => {
  const content =
    '<b style="color:red;position:fixed">Oferta</b><br><a href="https://x.pl/a?b=1&amp;c=2">tu</a><a href="tel:+48600">' +
    '<script>alert(1)</script><img src=x onerror=alert(1)><a href="javascript:alert(1)">x</a><a href="{{imie}}">y</a>'
  await queue({
    recipientName: 'javascript:alert(1)',
    template: { subject: '</title><b>', blocks: [{ type: 'text', content }] },
  })
  await server.jobs.workQueue()
  const [{ html }] = sent
  expect(html).toContain('<b style="color:red">Oferta</b><br /><a href="https://x.pl/a?b=1&amp;c=2">tu</a>')
  expect(html).toContain('<a href="tel:+48600">')
  expect(html).not.toMatch(/<script|onerror|href="javascript|<\/title><b>/)
})

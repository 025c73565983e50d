import { act, render } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { withLeadDefaults } from '@/core/records/lead'
import { nowIso } from '@/core/time/today'
import { readDocument } from '@/platform/database'
import { forgetForms, type FormName, keepDraft, keptForms } from '@/platform/keptForms'
import { emptyQuickCalendar } from '@/leads/emptyForms'
import { fetchFullLead } from '@/leads/leadData'
import * as lostTexts from '@/ui/lostTexts'
import type { Root } from '../root'
import LeftForms from './leftForms'

vi.mock('@/platform/database', async (original) => ({ ...(await original()), readDocument: vi.fn() }))
vi.mock('@/leads/leadData', async (original) => ({ ...(await original()), fetchFullLead: vi.fn() }))

afterEach(() => forgetForms('ewa'))

const refused = (code: string) => () => Promise.reject(Object.assign(new Error(code), { code }))
const keep = (name: FormName, typed: object) =>
  keepDraft('ewa', name, { id: 'drawn', begunAt: nowIso(), opened: {} as object, values: typed })

async function openPage(values: object = {}) {
  const root = {
    ...{ user: { uid: 'ewa', email: 'ewa@x.pl' }, leads: [], globalEvents: [], maskLead: (lead: object) => lead },
    ...{ setNewMeeting: vi.fn(), setSelectedLeadId: vi.fn(), setIsMeetingModalOpen: vi.fn() },
    ...{ setQuickCalendarData: vi.fn(), setIsQuickCalendarModalOpen: vi.fn(), setOutcomeModal: vi.fn() },
    ...{ areAllLeadsHere: true, areEntriesHere: true, arePeopleHere: true, ...values },
  }
  const page = await act(async () => render(<LeftForms root={root as unknown as Root} />))
  const change = (later: object) =>
    act(async () => page.rerender(<LeftForms root={{ ...root, ...later } as unknown as Root} />))
  return { ...root, change }
}

test.each([
  [
    "is planned on with an adviser's client, who is in no list yet",
    async () => withLeadDefaults({ id: 'ola' }),
    ...[true, true, false],
  ],
  [
    'goes back to its author with a client who is no longer hers',
    refused('permission-denied'),
    ...[false, false, true],
  ],
  ['waits for the next page without a connection', refused('unavailable'), false, true, false],
] as const)('an appointment that the phone has broken off %s', async (_, read, isOpened, isKept, isGivenBack) => {
  vi.mocked(fetchFullLead).mockImplementation(read)
  const giveBack = vi.spyOn(lostTexts, 'giveBack').mockImplementation(() => {})
  keep('meeting:ola', { notes: 'Po 16', color: '#fff000', date: '2099-03-02' })
  const { setIsMeetingModalOpen } = await openPage()
  expect(setIsMeetingModalOpen.mock.calls).toEqual(isOpened ? [[true]] : [])
  expect(keptForms('ewa')).toEqual(isKept ? ['meeting:ola'] : [])
  expect(giveBack.mock.calls).toEqual(isGivenBack ? [['', 'Po 16\n02.03.2099']] : [])
  giveBack.mockRestore()
})

test.each([
  ['as it was left, is over', 'Travel', false],
  ['in other words, opens again', 'Narty', true],
])('a sale that was registered elsewhere since, %s', async (_, product, isOpened) => {
  const terms = { insurer: 'Warta', startDate: '2099-03-02', endDate: '2100-03-01' }
  const policy = {
    ...terms,
    id: 'p1',
    policyCategory: 'travel',
    product: 'Travel',
    number: 'WT/5',
    premium: '300.00',
  } as const
  const activePolicy = { ...policy, soldAt: nowIso() }
  const ola = withLeadDefaults({ id: 'ola', agentUid: 'ewa', agentEmail: 'ewa@x.pl', activePolicy })
  const begunAt = new Date(Date.now() - 60_000).toISOString()
  const values = { ...terms, amount: '300', frequency: 'annual', category: 'travel', product }
  keepDraft<object>('ewa', 'sale:ola', { id: 'drawn', begunAt, opened: {}, values })
  const setIsSalesModalOpen = vi.fn()
  const office = { adviserOf: () => ({}), myAssistantDelegations: [], setLeadForSale: vi.fn(), setIsSalesModalOpen }
  await openPage({ leads: [ola], ...office })
  expect([setIsSalesModalOpen.mock.calls, keptForms('ewa')]).toEqual(isOpened ? [[[true]], ['sale:ola']] : [[], []])
})

const day = { date: '2099-03-02', time: '10:00' }
const reminders = { reminderMinutes: 0, reminderMinutes2: 0 }
const stored = { id: 'narada', isGlobalEvent: true, ...day, ...reminders, notes: 'Narada', user: 'ewa@x.pl' }
const begun = { ...day, user: 'ewa@x.pl' }
const asNew = `entry:global ${JSON.stringify(begun)}` as const

test.each<[string, FormName, object | null, object | null]>([
  ['opens again, also where a colleague has planned the same', asNew, { ...stored, user: 'jan@x.pl' }, begun],
  ['does not come back once it is stored', asNew, stored, null],
  [
    'opens again over the item as it is now',
    'entry:global narada',
    { ...stored, notes: 'Nar', time: '11:00' },
    { eventId: 'narada', content: 'Nar', time: '11:00' },
  ],
  ['does not come back once its changes are stored', 'entry:global narada', stored, null],
  ['does not come back once it is deleted', 'entry:global narada', null, null],
])('an item of the calendar that the phone has broken off %s', async (_, name, item, opened) => {
  keep(name, { content: 'Narada' })
  const globalEvents = item ? [item] : []
  const page = await openPage({ areEntriesHere: false, globalEvents })
  expect(keptForms('ewa')).toEqual([name])
  await page.change({ areEntriesHere: true })
  expect(page.setQuickCalendarData.mock.calls).toEqual(
    opened ? [[expect.objectContaining({ ...emptyQuickCalendar, ...day, ...opened, user: 'ewa@x.pl' })]] : [],
  )
  expect(keptForms('ewa')).toEqual(opened ? [name] : [])
})

test.each([
  ['waits for him', { leads: [withLeadDefaults({ id: 'ola' })] }, ['leadEdit:ola'], []],
  ['goes back to its author once he is gone', {}, [], [['', 'Nowak']]],
])("what was changed in a client's data %s", async (_, values, kept, givenBack) => {
  vi.mocked(fetchFullLead).mockResolvedValue(null)
  const giveBack = vi.spyOn(lostTexts, 'giveBack').mockImplementation(() => {})
  keep('leadEdit:ola', { name: 'Nowak', clientType: 'osoba' })
  await openPage(values)
  expect([keptForms('ewa'), giveBack.mock.calls]).toEqual([kept, givenBack])
  giveBack.mockRestore()
})

const order = { id: 'o1', title: 'Zadzwoń', leadName: 'Jan Lis', status: 'done', doneNote: 'Nie odbiera' }
const caller = { id: 'c1', fromName: 'Ola', outcome: 'open', leadId: null }

test.each<[string, FormName, string | object, () => Promise<object | null>, string[], string[][]]>([
  [
    'waits at her order',
    'reply:done o1',
    'oddzwoni',
    async () => ({ ...order, status: 'open' }),
    ['reply:done o1'],
    [],
  ],
  [
    'returns once a colleague has closed it',
    'reply:done o1',
    'oddzwoni',
    async () => order,
    [],
    [['Jan Lis', 'oddzwoni']],
  ],
  ['is done where it closed the order', 'reply:done o1', 'Nie odbiera', async () => order, [], []],
  ['waits without a connection', 'reply:done o1', 'oddzwoni', refused('unavailable'), ['reply:done o1'], []],
  ['waits at its caller', 'request:  c1', { question: 'Rata?' }, async () => caller, ['request:  c1'], []],
  [
    'returns once the caller has become a client',
    'bossClient:{"contactId":"c1"}',
    { bossUid: '9tv1PwErAKF2dgjJWEpG4rQtx3FdWtGi', note: 'Ma psa' },
    async () => ({ ...caller, leadId: 'ola' }),
    [],
    [['Ola', 'Ma psa']],
  ],
  [
    'returns out of an earlier version',
    'request:  Telefon dziś 10:15',
    { question: 'Rata?' },
    refused(''),
    [],
    [['', 'Rata?']],
  ],
])('what an assistant was writing about a matter %s', async (_, name, typed, read, kept, givenBack) => {
  vi.mocked(readDocument).mockImplementation(read as never)
  const giveBack = vi.spyOn(lostTexts, 'giveBack').mockImplementation(() => {})
  const opened = typeof typed === 'string' ? '' : {}
  keepDraft<unknown>('ewa', name, { id: 'drawn', begunAt: nowIso(), opened, values: typed })
  await openPage()
  expect([keptForms('ewa'), giveBack.mock.calls]).toEqual([kept, givenBack])
  giveBack.mockRestore()
})

test('nothing opens over her work when the clients of a further adviser come', async () => {
  const page = await openPage({ leads: [withLeadDefaults({ id: 'ola' })] })
  keep('meeting:ola', { notes: 'Po 16' })
  for (const areAllLeadsHere of [false, true]) await page.change({ areAllLeadsHere })
  expect(page.setIsMeetingModalOpen).not.toHaveBeenCalled()
})

import { expect, test } from 'vitest'
import type { HistoryEntry, LeadFields } from '../records/lead'
import type { Policy } from '../records/policy'
import { dzisIso, nowIso } from '../time/today'
import { activeSince, countedSales, enteredPolicies, hourOfSale, salesOf, whenSold, withSalesNoted } from './sales'

const now = Date.parse('2026-12-20T12:00')
const sold = (date: string): HistoryEntry[] => [{ id: date, date, type: 'sold', content: '' }]
const buyer: LeadFields = { status: 'Polisa sprzedana', agentUid: 'Anna', createdAt: '2026-01-05T09:00:00.000Z' }
const november: Policy = { id: '1', premium: '1980', soldAt: '2026-11-10T09:00:00.000Z', soldBy: 'Anna' }
const december: Policy = { id: '2', premium: 3000, soldAt: '2026-12-02T09:00:00.000Z', soldBy: 'Jan' }
const both = { ...buyer, policies: [november, december], activePolicy: december }

/** "month: premium seller" of each sale. */
const told = (lead: LeadFields, sales = countedSales) =>
  sales(lead).map(({ time, premium, seller }) => `${new Date(time).getMonth() + 1}: ${premium} ${seller}`)

test.each<[what: string, lead: LeadFields, sales: string[]]>([
  ['each policy in its month, for who sold it', both, ['11: 1980 Anna', '12: 3000 Jan']],
  ['handed over, with the other tab open', { ...both, agentUid: 'Ewa', activePolicy: november }, told(both)],
  ['the only one, not yet in the list', { ...buyer, activePolicy: november }, ['11: 1980 Anna']],
  ['cancelled', { ...both, policies: [{ ...november, policyStatus: 'resignation' }, december] }, ['12: 3000 Jan']],
  [
    'told of in the portal',
    { ...both, policies: [{ premium: 500, zPaneluKlienta: true }, december] },
    told(both).slice(1),
  ],
  ['brought along without a first day', { ...buyer, activePolicy: { premium: 900, soldAt: '' } }, []],
  [
    'brought along before its first day',
    { ...buyer, activePolicy: { premium: 900, soldAt: '', startDate: '2999-01-02' } },
    [],
  ],
  [
    'brought along then, once that day has come',
    { ...buyer, activePolicy: { premium: 900, soldAt: '', startDate: '2026-01-02' } },
    ['1: 900 Anna'],
  ],
  ['brought along without a policy', { ...buyer, soldAt: '', amount: '3600' }, []],
  ['without a policy', { ...buyer, soldAt: '2026-12-03T09:00', amount: '3600' }, ['12: 3600 Anna']],
  ['not bought', { ...both, status: 'Umówiony' }, []],
  ['archived', { ...both, deleted: true }, []],
  ['a sample client', { ...both, isDemo: true }, []],
])('%s', (_, lead, sales) => {
  expect(told(lead)).toEqual(sales)
})

test('a cancelled policy was still sold', () => {
  expect(salesOf({ ...buyer, activePolicy: { ...november, policyStatus: 'resignation' } })).toHaveLength(1)
})

const old: Policy = { id: '1', premium: 1980, startDate: '2026-10-01' }
const current: Policy = { id: '2', premium: 3000, startDate: '2027-01-01' }
const imported = { ...buyer, source: 'Import (Excel)', history: sold('2026-01-05T09:00:00.000Z') }

test.each<[what: string, lead: LeadFields, sales: string[]]>([
  [
    'the current one was the sale, others count from their first day',
    { ...buyer, policies: [old, current], activePolicy: current, history: sold('2026-12-02T09:00') },
    ['10: 1980 Anna', '12: 3000 Anna'],
  ],
  ['imported', { ...imported, activePolicy: old }, ['10: 1980 Anna']],
  ['imported without a first day', { ...imported, activePolicy: { premium: 1980 } }, []],
  ['imported before its first day', { ...imported, activePolicy: { premium: 1980, startDate: '2999-01-02' } }, []],
  [
    'sold after the import',
    { ...imported, policies: [old, current], activePolicy: current, history: sold('2026-12-02T09:00') },
    ['10: 1980 Anna', '12: 3000 Anna'],
  ],
])('stored before policies noted their sale: %s', (_, lead, sales) => {
  expect(told(lead)).toEqual(sales)
  const noted = withSalesNoted(lead)
  expect(withSalesNoted(noted)).toBe(noted)
  expect(told({ ...noted, history: sold('2026-12-19T09:00'), agentUid: 'Ewa' })).toEqual(sales)
})

test.each<[what: string, stored: LeadFields, policies: Policy[], soldAt: (string | undefined)[]]>([
  ['from its first day', both, [november, { startDate: '2024-05-01' }], [november.soldAt, '2024-05-01']],
  ['from today when that lies ahead', both, [{ startDate: '2027-01-01' }, {}], ['2026-12-20', '2026-12-20']],
  [
    'as the sale that lacked it',
    { ...buyer, soldAt: '2026-11-03' },
    [{ startDate: '2026-12-01' }, { startDate: '2026-12-02' }],
    ['2026-11-03', '2026-12-02'],
  ],
  [
    'from its first day for a buyer who came without',
    { ...buyer, soldAt: '' },
    [{ startDate: '2026-02-01' }],
    ['2026-02-01'],
  ],
  ['in no month for him without a first day', { ...buyer, soldAt: '' }, [{}], ['']],
  ['not at all when the client told of it', both, [{ zPaneluKlienta: true }], [undefined]],
])('an entered policy counts %s', (_, stored, policies, soldAt) => {
  expect(enteredPolicies(stored, policies, now).map((policy) => policy.soldAt)).toEqual(soldAt)
})

test.each<[what: string, soldAt: string, from: string, to: string, counted: string]>([
  ['an earlier one', '2026-12-20', '2026-12-20', '2026-03-02', '2026-03-02'],
  ['one before the day on which it was entered ahead of time', '2026-12-15', '2027-03-02', '2026-03-02', '2026-03-02'],
  ['a later one, of the renewal', '2025-12-01', '2025-12-01', '2026-12-01', '2025-12-01'],
  ['one still to come', '2026-12-20', '2026-12-20', '2027-01-01', '2026-12-20'],
  ['any while that of a list lies ahead', '2027-01-10', '2027-01-10', '2027-02-01', '2027-02-01'],
  ['none any more then', '2027-01-10', '2027-01-10', '', ''],
  ['that of a policy sold here', november.soldAt!, '2026-11-10', '2026-03-02', november.soldAt!],
  ['none', '2026-12-20', '2026-03-02', '2026-03-02', '2026-12-20'],
])('after its first day is put right, an entered policy counts from there: %s', (_, soldAt, from, to, counted) => {
  const policies = [
    { id: '1', soldAt: '2026-05-01', startDate: '2026-05-01' },
    { id: '2', soldAt, startDate: from },
  ]
  const [other, changed] = enteredPolicies(
    { ...buyer, policies },
    [policies[0], { ...policies[1], startDate: to }],
    now,
  )
  expect([other.soldAt, changed.soldAt]).toEqual(['2026-05-01', counted])
})

test.each<[what: string, changedOn: string, entered: string, from: string, to: string, counted: string]>([
  ["last year's day, put right the next day", '2027-01-11', '2027-01-10', '2026-01-15', '2027-01-15', '2027-01-10'],
  ['an earlier one after all', '2027-01-11', '2027-01-10', '2027-01-15', '2026-12-30', '2026-12-30'],
  ['one that was missing', '2027-01-24', '2027-01-10', '', '2026-12-30', '2026-12-30'],
  ['a later one after two weeks', '2027-01-25', '2027-01-10', '2026-01-15', '2027-01-15', '2026-01-15'],
  ['an earlier one after two weeks', '2027-01-25', '2027-01-10', '2026-01-15', '2025-12-15', '2025-12-15'],
])('a policy that was just entered follows its first day: %s', (_, changedOn, entered, from, to, counted) => {
  const [policy] = enteredPolicies(both, [{ id: '3', startDate: from }], Date.parse(`${entered}T23:00`))
  const corrected = { ...policy, startDate: to }
  const [after] = enteredPolicies({ ...both, policies: [policy] }, [corrected], Date.parse(`${changedOn}T08:00`))
  expect(after.soldAt).toBe(counted)
})

test.each<[what: string, policy: Policy, soldBy: string, soldAt: string]>([
  ['what began after he came is sold by whoever has him now', { startDate: '2026-11-20' }, 'Jan', '2026-11-20'],
  ['so is what begins only now', { startDate: '2027-01-01' }, 'Jan', '2026-12-20'],
  ['what began before was his purchase', { startDate: '2025-11-20' }, 'Anna', '2025-11-20'],
  ['so may be what has no first day', {}, 'Anna', ''],
])('of a buyer who came without his policy, %s', (_, policy, soldBy, soldAt) => {
  const came: LeadFields = { ...buyer, soldAt: '', soldBy: 'Anna', agentUid: 'Jan' }
  expect(enteredPolicies(came, [policy], now)).toMatchObject([{ soldBy, soldAt }])
})

test.each<[what: string, states: string, noted: string | undefined, more?: Policy]>([
  ['from the day when it becomes active', 'processing active', '2026-12-20'],
  ['also after it waited for its premium', 'processing unpaid active', '2026-12-20'],
  ['not anew when it becomes active again', 'active unpaid active', '2026-11-10'],
  ['nor after another look at it', 'active processing active', '2026-11-10'],
  ['in its month when it was active at once', 'active active', undefined],
  ['in its month when it is from before that was noted', 'unpaid active', undefined],
  ['not yet', 'processing followup', ''],
  ['in its month when it was brought along', 'processing active', undefined, { soldAt: '2026-01-02' }],
  [
    'from then on also when it was entered late',
    'processing active',
    '2026-12-20',
    whenSold({ startDate: '2026-11-01' }, now),
  ],
])('a sale earns %s: %s', (_, states, noted, more) => {
  const [first, ...later] = states.split(' ') as NonNullable<Policy['policyStatus']>[]
  const policy = later.reduce<Policy>(
    (before, policyStatus) => {
      const after = { ...before, policyStatus }
      return { ...after, activeSince: activeSince(before, after, now) }
    },
    { ...november, policyStatus: first, ...more },
  )
  expect(policy.activeSince).toBe(noted)
})

test('a policy that came without its first day counts from there once the day is known', () => {
  const came = { ...buyer, policies: [{ id: '1', premium: 900, soldAt: '', soldBy: 'Anna' }] }
  expect(withSalesNoted(came)).toBe(came)
  const noted = withSalesNoted({ ...came, policies: [{ ...came.policies[0], startDate: '2026-03-01' }] })
  expect(told(noted)).toEqual(['3: 900 Anna'])
})

test.each<[what: string, startDate: string, soldOn: string]>([
  ['begins today', '2026-12-20', '2026-12-20'],
  ['begins next month', '2027-01-01', '2026-12-20'],
  ['began last month', '2026-11-01', '2026-11-01'],
  ['began before that, by mistake', '2026-10-31', '2026-12-20'],
  ['began a year ago, by mistake', '2025-12-20', '2026-12-20'],
  ['has no first day', '', '2026-12-20'],
])('the day of a sale whose cover %s', (_, startDate, soldOn) => {
  expect(whenSold({ startDate }, now).soldAt?.slice(0, 10)).toBe(soldOn)
})

test('a sale with the proposed first day is not late after midnight, when that is still yesterday', () => {
  const night = Date.parse('2026-12-01T00:30')
  expect(whenSold({ startDate: dzisIso(night) }, night)).toEqual({ soldAt: nowIso(night) })
})

test.each<[what: string, startDate: string, changedOn: string, soldOn: string]>([
  ['the day after', '2026-11-28', '2026-12-21', '2026-11-28'],
  ['after two weeks', '2026-11-28', '2027-01-04', '2026-12-20'],
  ['to a slip', '2025-12-20', '2026-12-21', '2026-12-20'],
  ['to a later day', '2027-01-01', '2026-12-21', '2026-12-20'],
])('a late sale whose first day was left as proposed and is put right %s', (_, startDate, changedOn, soldOn) => {
  const proposed: Policy = { id: '3', startDate: '2026-12-20', ...whenSold({ startDate: '2026-12-20' }, now) }
  const corrected = { ...proposed, startDate }
  const [after] = enteredPolicies({ ...both, policies: [proposed] }, [corrected], Date.parse(`${changedOn}T08:00`))
  expect(after.soldAt?.slice(0, 10)).toBe(soldOn)
  expect(hourOfSale(after)).toBe(now)
})

test.each([
  ['into the future', '2027-11-30'],
  ['by a year', '2025-11-30'],
])('a late sale follows its first day also after a slip %s', (_, slip) => {
  const late: Policy = { id: '3', startDate: '2026-11-28', ...whenSold({ startDate: '2026-11-28' }, now) }
  const correct = (policy: Policy, startDate: string) =>
    enteredPolicies({ ...both, policies: [policy] }, [{ ...policy, startDate }], now)[0]
  const slipped = correct(late, slip)
  expect([slipped.soldAt, correct(slipped, '2026-11-30').soldAt]).toEqual(['2026-12-20', '2026-11-30'])
})

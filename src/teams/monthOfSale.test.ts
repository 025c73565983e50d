// In which month a sale counts, for everybody who looks at it.
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { estimateMonthEarnings } from '@/calendar/home/estimateMonthEarnings'
import { enteredPolicies, formerSalesOf, withSalesNoted } from '@/core/policies/sales'
import type { Lead, LeadFields } from '@/core/records/lead'
import type { Policy } from '@/core/records/policy'
import type { Cells } from '@/leads/importExport/findColumns'
import { importedPolicy } from '@/leads/importExport/importedLead'
import { saleChanges } from '@/leads/sale/saleChanges'
import { getPrevStats, getReportStats, type ReportInput } from '@/reports/getReportStats'
import { computeMoneySummary } from '@/reports/moneySummary'
import { isSaleOf, withFormerSales } from '@/reports/statistics'
import { obliczWynikiZespolu } from '@/reports/team/teamResults'

/**
 * A date and time without a zone is read as local, so it is noon on 20 September wherever the test
 * runs. Only `Date` is faked; timers go on as usual.
 */
const now = new Date('2026-09-20T12:00')
beforeAll(() => void vi.useFakeTimers({ now, toFake: ['Date'] }))
afterAll(() => void vi.useRealTimers())

const [anna, jan] = ['Anna', 'Jan'].map((name) => ({ id: name, uid: name, email: `${name}@biuro.pl`, name }))
const people = [anna, jan].map((person) => ({ ...person, role: 'Doradca' as const, orgId: 'biuro' }))
const client: Lead = {
  ...{ id: 'klient', orgId: 'biuro', createdAt: '2026-01-05', status: 'Polisa sprzedana', history: [] },
  ...{ agentUid: anna.uid, agentEmail: anna.email },
}

/** The ways in which Anna's policy comes to her client on 20 September. */
const ways = {
  // The sale is closed on a lead that is still "Nowy", as `saleChanges` gets the state before the
  // sale. History is emptied afterwards, so nothing written there can decide the month.
  sold(startDate: string): LeadFields {
    const policy = { startDate, endDate: '', policyNumber: '', insurer: 'Warta', product: 'OC', strategicNotes: '' }
    const price = { amount: '1000', monthlyAmount: '1000', paymentFrequency: 'annual', durationLabel: '' } as const
    return {
      ...client,
      ...saleChanges({ ...client, status: 'Nowy' }, { ...policy, ...price }, anna, now),
      history: [],
    }
  },
  entered: (startDate: string) => ({
    ...client,
    policies: enteredPolicies({ ...client, status: 'Nowy' }, [{ startDate, premium: 1000 }], now),
  }),
  // The policy arrives as a row of an imported list, with its premium as text. The `!` holds
  // because this row is expected to give a policy.
  listed(startDate: string) {
    const row = { insurer: 'Warta', number: '', product: 'OC', startDate, endDate: '', premium: '1000', members: '' }
    return { ...client, policies: [importedPolicy(row as Cells, anna, now)!] }
  },
}

/** For each of the readers, the months of the year in which it counts. */
function monthsTold(lead: Lead): Record<string, string> {
  // Maps each reader to the months it counted, each with a space before it: a sale counted in
  // September alone gives " 9", one counted twice " 8 9".
  const told: Record<string, string> = {}
  // The same client after passing to Jan. What `formerSalesOf` keeps of the lead is then read as
  // the sales Anna made to a client who is no longer hers.
  const handedOver = { ...lead, agentUid: jan.uid, agentEmail: jan.email }
  const kept = formerSalesOf(handedOver).map((sales) => ({ ...sales, id: `klient_${sales.seller}` }))
  for (let month = 1; month <= 12; month++) {
    // The 28th exists in every month and comes after all the start dates in the table, so a policy
    // has begun by the day its month is looked at.
    const day = new Date(2026, month - 1, 28, 12)
    vi.setSystemTime(day)
    // The reader is entered even when it counts nothing. One that misses the sale in all months
    // therefore stays in the result as an empty string and fails the comparison, instead of
    // dropping out unnoticed.
    const note = (who: string, counts: number | undefined) => {
      told[who] ??= ''
      if (counts) told[who] += ` ${month}`
    }
    const scope: ReportInput = {
      ...{ reportPeriod: 'this_month', leads: [{ ...lead }], people, user: anna, orgId: 'biuro' },
      ...{ isActuallyAdminMode: true, selectedAgentFilter: 'all' },
    }
    const stats = getReportStats(scope)
    note('the analytics centre', stats.salesCount)
    note('its products', stats.sprzedazProdukty?.razem.ile)
    note(
      "the manager's panel",
      obliczWynikiZespolu({ karty: scope.leads, ludzie: people, orgId: 'biuro' }).razem.polisy,
    )
    // Both lists go through the same two home calculations. The colleague's list starts from no
    // clients at all, so whatever is counted there comes from the former sales; they are cloned
    // each month so that no turn can pass changes on to the next.
    const isShown = isSaleOf(anna)
    for (const [whose, buyers] of [
      ['her', [{ ...lead }]],
      ["her colleague's", withFormerSales([], structuredClone(kept))],
    ] as const) {
      note(`home, of ${whose} client`, computeMoneySummary({ currentLeads: [], buyers, isShown }).countSold)
      const { upfrontTotal } = estimateMonthEarnings(buyers, { commissionPercent: '10' }, day, isShown)
      note(`earnings, of ${whose} client`, upfrontTotal)
    }
    // `Date` counts months from 0 and the loop from 1, so this is the month after: for 9 it is 28
    // October, whose previous month is September, and it is noted under 9. For 12 it rolls over to
    // January 2027.
    vi.setSystemTime(new Date(2026, month, 28))
    note('the month before', getPrevStats(scope).salesCount)
  }
  return told
}

// Seen from 20 September, a sold policy beginning on 1 October counts in 9, one from 10 August in
// 8, and one from 1 March in 9 again. An entered policy from March counts in 3, and a listed one
// goes by its start in both cases, even to 10.
test.each<[how: keyof typeof ways, begins: string, startDate: string, month: string]>([
  ['sold', 'next month', '2026-10-01', '9'],
  ['sold', 'last month, when it was entered late', '2026-08-10', '8'],
  ['sold', 'earlier, by a slip', '2026-03-01', '9'],
  ['entered', 'next month', '2026-10-01', '9'],
  ['entered', 'earlier', '2026-03-01', '3'],
  ['listed', 'earlier', '2026-03-01', '3'],
  ['listed', 'next month', '2026-10-01', '10'],
])('a policy that is %s and begins %s counts everywhere in one month', (how, _, startDate, month) => {
  // `monthsTold` leaves the clock in January 2027, so each case has to set it back before the
  // policy is made.
  vi.setSystemTime(now)
  const lead = withSalesNoted(ways[how](startDate)) as Lead
  const accept = (policy: Policy): Policy => ({ ...policy, policyStatus: 'active' })
  // A lead without a `policies` list has its active policy moved into one. Clearing `activePolicy`
  // keeps the same policy from being there twice.
  const told = monthsTold({
    ...lead,
    policies: (lead.policies ?? [lead.activePolicy!]).map(accept),
    activePolicy: null,
  })
  // The expected object is built from the readers found, so one reader with a different month is
  // enough to fail, and the difference names it.
  expect(told).toEqual(Object.fromEntries(Object.keys(told).map((who) => [who, ` ${month}`])))
})

/*
 * Checks both files that carry clients out, the CSV and the workbook: whose premiums an assistant
 * gets, how premiums are summed, and when an export counts as a mass one. Saving, journal, alarm
 * and the reading of leads are mocked, so the tests look at what was handed to the mocks. The real
 * column code runs, and cells are found by position, so a reordered column breaks them.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { type LoadedLead, withLeadDefaults } from '@/core/records/lead'
import type { SaleDetails } from '@/core/records/sale'
import type { Delegation } from '@/core/records/secretariat'
import { applyWrite, collectWrites } from '@/core/database/query'
import { wyslijAlarm } from '@/platform/orgChat'
import { addAuditEntry } from '@/platform/addAuditEntry'
import { saveFile } from '@/platform/saveFile'
import { writeWorkbook } from '@/platform/spreadsheet'
import { handleAgentBackup } from './backups'
import { exportToExcel } from './exportLeads'
import { fetchFullLeads } from '../leadData'
import { saleChanges } from '../sale/saleChanges'

vi.mock('@/platform/database', () => ({ db: {} }))
vi.mock('@/platform/saveFile', () => ({ saveFile: vi.fn() }))
vi.mock('@/platform/addAuditEntry', () => ({ addAuditEntry: vi.fn(), logSystemEvent: vi.fn() }))
vi.mock('@/platform/spreadsheet', () => ({ writeWorkbook: vi.fn() }))
// Has to return a promise, because recordExport calls catch on the result.
vi.mock('@/platform/orgChat', () => ({ wyslijAlarm: vi.fn(async () => ({})) }))
vi.mock('../leadData', () => ({ fetchFullLeads: vi.fn() }))
beforeEach(() => void vi.clearAllMocks())

const user = { uid: 'ola', email: 'ola@biuro.pl', orgId: 'biuro' }

async function exported(leads: LoadedLead[], myAssistantDelegations: Delegation[] = []): Promise<string[]> {
  vi.mocked(fetchFullLeads).mockResolvedValue(leads)
  await exportToExcel({
    user,
    myAssistantDelegations,
    leads,
    selectedLeadsForExport: leads.map(({ id }) => id),
    setSelectedLeadsForExport: vi.fn(),
    maskLead: (lead) => lead,
    setAiToast: vi.fn(),
  })
  // The second argument of saveFile is the CSV text. The slice drops the header and the empty
  // piece after the last line end; a lead takes one line, as line breaks inside cells are
  // replaced.
  return String(vi.mocked(saveFile).mock.lastCall?.[1]).split('\n').slice(1, -1)
}

function buyerOf(agentUid: string, paymentFrequency: SaleDetails['paymentFrequency']): LoadedLead {
  const policy = { insurer: 'PZU', product: 'Życie', policyNumber: 'A-1', durationLabel: '1 lat(a)' }
  // Four payments of 150,50 make the 602.00 of a year, so either number in a row would give the
  // premium away.
  const sale = { ...policy, amount: '602.00', monthlyAmount: '150,50', paymentFrequency } as SaleDetails
  const batch = collectWrites()
  batch.update(['klienci', agentUid], saleChanges({}, sale, { uid: 'ewa', email: 'ewa@biuro.pl' }))
  return withLeadDefaults({ ...applyWrite({ agentUid }, batch.writes[0], 0), id: agentUid })
}

test.each(['annual', 'quarterly'] as const)(
  'an assistant exports the %s premiums only of advisers who gave her the finance scope',
  async (frequency) => {
    const serves = (bossUid: string, finance: boolean) =>
      ({ bossUid, status: 'active', scope: { clients: true, finance } }) as Delegation
    const leads = ['ewa', 'jan', user.uid].map((agentUid) => buyerOf(agentUid, frequency))
    const rows = await exported(leads, [serves('ewa', false), serves('jan', true)])

    // The first adviser withheld the finance scope, the second gave it, and the third client is
    // the user's own.
    expect(rows.map((row) => /602|150/.test(row))).toEqual([false, true, true])
    expect(rows[0]).toContain('"🏆 SPRZEDAŻ: PZU - Życie. Czas: 1 lat(a)."')
  },
)

// 600 and 250,50 make 850.50, and the policy that ended in 2020 adds nothing. One given up leaves
// the CSV cell blank, but the workbook's at 0.
test.each([
  [
    'several',
    [{ premium: '600' }, { premium: '250,50' }, { premium: '90', endDate: '2020-01-01' }],
    '850.50 PLN',
    850.5,
  ],
  ['one that he gave up', [{ premium: '90', policyStatus: 'resignation' }], '', 0],
  ['none yet', [], '1 090,20 PLN', 1090.2],
  ['none yet, of unclear price', [], '200-300 PLN', '200-300'],
] as const)('files add up what a client pays for his policies in force: %s', async (_case, policies, text, cell) => {
  const status = policies.length > 0 ? 'Polisa sprzedana' : 'Kontakt'
  // A buyer's own amount of 90 must not turn up in either file.
  const amount = policies.length > 0 ? '90' : text.replace(' PLN', '')
  const lead = withLeadDefaults({ id: 'a', agentEmail: user.email, status, amount, policies: [...policies] })

  const [row] = await exported([lead])
  // Place 14 is the premium column of the CSV; in the workbook it is 10, and row 0 there has the
  // titles.
  expect(row.split(';')[14]).toBe(`"${text}"`)

  await handleAgentBackup({ leads: [lead], user, setAiToast: vi.fn() })
  expect(vi.mocked(writeWorkbook).mock.lastCall?.[0][0].rows[1][10]).toBe(cell)
})

// Five is the last ordinary size; the sixth lead brings the other action and the alarm.
test.each([
  [5, 'EKSPORT_DANYCH', []],
  [6, 'MASOWY_EKSPORT_DANYCH', [['eksport', { liczba: 6 }]]],
])("an export of %i leads stands in the office's journal as %s", async (length, action, alarms) => {
  await exported(Array.from({ length }, (_, n) => withLeadDefaults({ id: String(n) })))
  expect(vi.mocked(addAuditEntry).mock.lastCall?.[1]).toMatchObject({ action, liczbaRekordow: length })
  expect(vi.mocked(wyslijAlarm).mock.calls).toEqual(alarms)
})

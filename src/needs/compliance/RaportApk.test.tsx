import { fireEvent, render, screen, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { ApkUst } from '@/core/leads/needsState'
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import type { LoadedLead, NeedsSummary } from '@/core/records/lead'
import { saveFile } from '@/platform/saveFile'
import { writeWorkbook } from '@/platform/spreadsheet'
import { RaportApk } from './RaportApk'
import { okresyRaportuApk, zakresOkresuApk } from './reportPeriods'

vi.mock('@/platform/saveFile')
vi.mock('@/platform/spreadsheet')

const ust: ApkUst = { zrodlo: 'biuro', pilnuj: true, uznajDrukTU: false, odKiedy: '2026-06-10' }

test.each([
  ['2026-01-15T12:00Z', ['2026-01-01 2026-01-15', '2025-12-01 2025-12-31', '2025-11-01 2026-01-15']],
  ['2026-03-31T12:00Z', ['2026-03-01 2026-03-31', '2026-02-01 2026-02-28', '2026-01-01 2026-03-31']],
  // Already the next month in Warsaw.
  ['2026-05-31T22:30Z', ['2026-06-01 2026-06-01', '2026-05-01 2026-05-31', '2026-04-01 2026-06-01']],
])('the periods at %s', (now, ranges) => {
  const all = okresyRaportuApk.map(({ value }) => Object.values(zakresOkresuApk(value, new Date(now))).join(' '))
  expect(all).toEqual([' ', ...ranges])
})

function sale(name: string, agentEmail: string, day: string, analizaPotrzeb?: NeedsSummary) {
  const soldAt = `${day}T10:00:00.000Z`
  return {
    id: name,
    name,
    agentEmail,
    status: statusSprzedana,
    soldAt,
    history: [],
    analizaPotrzeb,
  } as unknown as LoadedLead
}

const handedOver = {
  wersja: 2,
  dataRozmowy: '2026-06-09',
  zatwierdzono: '2026-06-09T10:00Z',
  wyslano: '2026-06-09T11:00Z',
}
/** After the sale, and not handed over: the sale rests on the version before. */
const corrected = { wersja: 3, dataRozmowy: '2026-06-20', zatwierdzono: '2026-06-20T10:00Z', poprzednie: [handedOver] }
const leads = [
  sale('Adam', 'ewa@biuro.pl', '2026-06-12', corrected),
  sale('Beata', 'jan@biuro.pl', '2026-06-15', handedOver),
  sale('Celina', 'jan@biuro.pl', '2026-06-11'),
  sale('Dawid', 'jan@biuro.pl', '2026-06-09'),
]

test('the weakest agent stands first, opens onto his sales, and is exported in that order', async () => {
  const navigateToLead = vi.fn()
  const getDisplayName = (email: string) => email.split('@')[0]
  render(
    <RaportApk leads={leads} ust={ust} isManager getDisplayName={getDisplayName} navigateToLead={navigateToLead} />,
  )

  expect(screen.getAllByText(/^(ewa|jan)$/).map((agent) => agent.textContent)).toEqual(['jan', 'ewa'])
  fireEvent.click(screen.getByText('jan'))
  fireEvent.click(screen.getByText('Celina'))
  expect(navigateToLead).toHaveBeenCalledExactlyOnceWith('Celina')

  fireEvent.click(screen.getByRole('button', { name: 'Excel' }))
  await waitFor(() => expect(saveFile).toHaveBeenCalledOnce())
  expect(vi.mocked(saveFile).mock.calls[0][0]).toMatch(/^analizy-potrzeb-\d{4}-\d{2}-\d{2}\.xlsx$/)
  expect(vi.mocked(writeWorkbook).mock.calls[0][0]).toMatchObject([
    {
      name: 'APK',
      rows: [
        ['Agent', 'Klient', 'Data sprzedaży', 'Stan APK', 'Data rozmowy (APK)', 'Przekazana klientowi', 'Wersja'],
        ['jan', 'Celina', '11.06.2026', 'Brak APK', '', 'nie', ''],
        ['jan', 'Beata', '15.06.2026', 'APK przekazana', '09.06.2026', 'tak', 2],
        ['ewa', 'Adam', '12.06.2026', 'APK przekazana', '09.06.2026', 'tak', 2],
      ],
    },
  ])
})

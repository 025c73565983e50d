import { act, render, screen } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { ZapisanePolecenie } from './figures/referralStatistics'
import { PrzegladPolecajacych } from './PrzegladPolecajacych'

test("referrals that were left open over the turn of the month are the new month's", () => {
  vi.useFakeTimers({ now: new Date('2027-01-29T18:00') })
  const polecenia = [{ id: 'anna', utworzono: '2027-01-12T10:00:00.000Z' } as ZapisanePolecenie]
  const dane = { polecajacy: [], polecenia, laduje: false, blad: '', bledneBiura: [], odswiez: vi.fn() }
  render(<PrzegladPolecajacych tryb="agent" dane={dane} onOtworzPolecajacego={vi.fn()} odswiezPoZmianie={vi.fn()} />)
  const figure = () => screen.getByText('Polecenia').parentElement!.textContent
  expect(figure()).toMatch(/^Polecenia1/)
  vi.setSystemTime(new Date('2027-02-01T08:00'))
  act(() => vi.runOnlyPendingTimers())
  expect(figure()).toMatch(/^Polecenia0/)
})

import { act, fireEvent, render, screen, within } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { Lead } from '@/core/records/lead'
import { obliczWynikiZespolu, type TeamData } from '@/reports/team/teamResults'
import { largestDrop } from './card/ResultsTab'
import { OwnTab } from './OwnTab'
import { PulpitZespolu } from './PulpitZespolu'
import { bestSource } from './SalesSources'
import { TabelaCelow } from './TabelaCelow'

const teraz = Date.parse('2026-03-18T12:00')
const ludzie = ['Anna Nowak', 'Jan Lis'].map((name) => ({
  id: name.slice(0, 3).trim(),
  email: `${name.split(' ')[1]}@biuro.pl`,
  name,
  role: 'Doradca',
  orgId: 'biuro',
  createdAt: '2026-03-01',
}))
const sale = (soldAt: string, premium: number): Lead => ({
  id: soldAt,
  orgId: 'biuro',
  agentUid: 'Ann',
  status: 'Polisa sprzedana',
  createdAt: soldAt,
  soldAt,
  activePolicy: { premium },
})
const karty = [sale('2026-03-02T10:00', 3000), sale('2026-02-02T10:00', 6000)]
const wyniki = (data: Partial<TeamData> = {}) => obliczWynikiZespolu({ karty, ludzie, orgId: 'biuro', teraz, ...data })
const press = (name: string | RegExp) => act(async () => void fireEvent.click(screen.getByRole('button', { name })))
const type = (name: string, value: string) => fireEvent.change(screen.getByLabelText(name), { target: { value } })

test('the dashboard takes an office goal of 0 for none, and says when a month is closed', () => {
  const idzDo = vi.fn()
  const rest = {
    ...{ sygnaly: [], wiesci: [], etykietaMiesiaca: 'marzec', stawkaPoprzednia: null, idzDo },
    ...{ otworzAgenta: vi.fn(), otworzKandydata: vi.fn() },
  }
  const { rerender } = render(<PulpitZespolu {...rest} wynik={wyniki({ cele: { Ann: 6000 } })} celBiura={null} />)
  const reached = within(screen.getByText('Realizacja celu').parentElement!)
  expect(reached.getByText('50%')).toBeTruthy()

  rerender(<PulpitZespolu {...rest} wynik={wyniki({ cele: { Ann: 6000 } })} celBiura={0} />)
  fireEvent.click(screen.getByRole('button', { name: /^Ustaw cel biura/ }))
  expect(idzDo).toHaveBeenCalledWith('cele')

  rerender(<PulpitZespolu {...rest} wynik={wyniki({ przesuniecie: -1 })} celBiura={0} tylkoPodglad />)
  expect(screen.getByText('Miesiąc zamknięty.')).toBeTruthy()
  expect(screen.queryByRole('button', { name: /^Ustaw cel/ })).toBeNull()
  expect(screen.getByText('biuro nie ustawiło stawki')).toBeTruthy()
})

test('where the goals could not be read, none can be saved over them', () => {
  const records = {
    cele: [],
    rozmowy: [],
    uprawnienia: [],
    papiery: {},
    podsumowania: [],
    bladLudzi: false,
    arePeopleRead: true,
  }
  const own = (bladCelow: boolean) => (
    <OwnTab
      {...{
        tab: 'cele',
        wynik: wyniki(),
        sprzedaz: null,
        celeWgMiesiaca: {},
        celBiura: null,
        stawka: null,
        stawkaPoprzednia: null,
      }}
      {...{ etykietaMiesiaca: 'marzec', sygnaly: [], teraz, records: { ...records, bladCelow } }}
      {...{ openAgent: vi.fn(), openCandidate: vi.fn(), goTo: vi.fn(), onReports: vi.fn(), onWithoutAdviser: vi.fn() }}
      saveGoals={vi.fn()}
      saveRate={vi.fn()}
    />
  )
  const { rerender } = render(own(false))
  expect(screen.getByRole('button', { name: /^Zatwierdź cele/ })).toBeTruthy()
  rerender(own(true))
  expect(screen.queryByRole('button', { name: /^Zatwierdź cele/ })).toBeNull()
})

test('saving the goals of one month keeps what was typed for another', async () => {
  const zapiszCele = vi.fn(async () => {})
  const months = ['luty', 'marzec', 'kwiecień']
  render(
    <TabelaCelow
      wynik={wyniki()}
      miesiace={months.map((nazwa, place) => ({ klucz: `2026-0${place + 2}`, nazwa, biezacy: place === 1 }))}
      celeWgMiesiaca={{ '2026-03': { agenci: { Jan: 700 }, wlasne: [], biuro: 9000 } }}
      zapiszCele={zapiszCele}
      otworzAgenta={vi.fn()}
    />,
  )
  await press('kwiecień')
  type('Cel Jan Lis', '800')
  await press('marzec')
  type('Cel Jan Lis', 'x')
  await press('Zatwierdź cele na marzec')
  expect(zapiszCele).not.toHaveBeenCalled()

  type('Cel Jan Lis', '')
  await press('Zatwierdź cele na marzec')
  // Anna has no goal yet and gets the hint: a third of 6000, and a little more.
  expect(zapiszCele).toHaveBeenCalledWith('2026-03', { Ann: 2000, Jan: 0 }, undefined)
  await press('kwiecień')
  expect(screen.getByLabelText('Cel Jan Lis')).toMatchObject({ value: '800' })
})

test.each([
  [[10, 8, 3, 3, 2], { stage: 2, share: 0.625 }],
  [[10, 6, 4, 3, 2], null],
  [[8, 4, 2, 0, 0], { stage: 3, share: 1 }],
  [[8, 4, 2, 2, 2], { stage: 1, share: 0.5 }],
  [[0, 0, 0, 0, 0], null],
])('of the funnel %j the largest loss is %j', (funnel, drop) => expect(largestDrop(funnel)).toEqual(drop))

test('a source without a single sale is no best source', () => {
  const source = (nazwa: string, klienci: number, skutecznosc: number) => {
    return { nazwa, klienci, skutecznosc, sprzedane: 0, skladka: 0 }
  }
  expect(bestSource([source('Klient', 9, 0)])).toBeNull()
  const sources = [
    source('Bez źródła', 9, 1),
    source('Klient', 4, 1),
    source('Giełda', 5, 0.2),
    source('Ręcznie', 9, 0.2),
  ]
  expect(bestSource(sources)?.nazwa).toBe('Giełda')
})

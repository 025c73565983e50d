import { render, screen } from '@testing-library/react'
import user from '@testing-library/user-event'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { termsCataloguePath } from '@/core/database/paths'
import type { Policy } from '@/core/records/policy'
import { readDocument, readList } from '@/platform/database'
import { ProduktOwuPolisy } from './ProduktOwuPolisy'

vi.mock('@/platform/database', async (original) => ({
  ...(await original<object>()),
  readDocument: vi.fn(),
  readList: vi.fn(),
}))

const rider = 'Umowy dodatkowe'
const names = { 'Ochrona Plus': 'Życie', 'Pobyt w szpitalu': rider, 'Operacje (dla Ochrona Plus)': rider }
const produkty = Object.entries(names).map(([name, segment]) => ({ id: name, name, segment, company: 'Warta' }))
const parameters = {
  formatWersja: '2',
  status: 'zweryfikowane',
  dane: { zakresy: [{ kod: 'urodzenieDziecka', status: 'umowa_dodatkowa', swiadczenie: 'Narodziny' }] },
}

vi.mocked(readDocument).mockImplementation(async (_db, path) => {
  if (path.join() === termsCataloguePath().join()) return { id: '', produkty }
  return { id: '', ...(path.includes('parametry') ? parameters : { pilotSzkody: { wszyscy: true } }) }
})
const version = { id: 'v1', data_od: '2024-01-01', status: 'aktualna', kod_owu: 'OP/24' }
vi.mocked(readList).mockResolvedValue([version])

function Form({ start }: { start: Policy }) {
  const [polisa, setPolisa] = useState(start)
  return (
    <>
      <output data-testid="policy">{JSON.stringify(polisa)}</output>
      <ProduktOwuPolisy
        user={{ email: 'agent@kelvo.example' }}
        orgId=""
        polisa={polisa}
        onZmiana={(owu) => setPolisa((old) => ({ ...old, owu }))}
      />
    </>
  )
}

const owu = () => JSON.parse(screen.getByTestId('policy').textContent).owu
const press = async (name: string | RegExp) => user.click(await screen.findByRole('button', { name }))
const riderCalled = (name: string | RegExp) => screen.getByRole('checkbox', { name })

test('an agent ties a policy to its product, notes the riders and learns which the client lacks', async () => {
  const dodatki = [{ name: 'Operacje', sum: '20 000 zł', dailyRate: '' }]
  const owuOdczyt = { kiedy: '2026-01-10T12:00:00Z', produkt: '', dodatki }
  render(<Form start={{ id: 'a', insurer: 'Warta', product: 'ochrona', startDate: '2019-05-01', owuOdczyt }} />)
  await press(/Produkt i umowy dodatkowe/)
  await user.click(await screen.findByRole('combobox', { name: 'Produkt z biblioteki OWU' }))
  await user.click(await screen.findByRole('option', { name: /Ochrona Plus/ }))
  // The library has no terms as old as the policy.
  expect(await screen.findByText('Wersja OWU: aktualna w bibliotece (brak dat wersji)')).toBeTruthy()
  expect(owu()).toMatchObject({ produktId: 'Ochrona Plus', wersja: { id: 'v1' } })

  await press('Zaznacz z dokumentu')
  expect(owu()).toMatchObject({ zrodlo: 'dokument', dodatki: [{ kod: 'operacje', suma: 20_000, zDokumentu: true }] })

  await user.click(riderCalled('Pobyt w szpitalu'))
  await user.type(screen.getByRole('textbox', { name: 'Stawka za dzień (zł)' }), '12,5')
  expect(owu().dodatki[1]).toMatchObject({ produktId: 'Pobyt w szpitalu', stawka: 12.5 })
  await user.click(riderCalled('Pobyt w szpitalu'))
  await user.click(riderCalled('Pobyt w szpitalu'))
  expect(owu().dodatki[1]).toMatchObject({ stawka: 12.5 })

  expect(screen.queryByText('Czego klient nie ma w tym produkcie')).toBeNull()
  await press('To wszystkie umowy klienta')
  expect(screen.getByText('Czego klient nie ma w tym produkcie').parentElement?.textContent).toContain('Narodziny')
})

import { render, screen, waitFor } from '@testing-library/react'
import user from '@testing-library/user-event'
import { useState } from 'react'
import { expect, test, vi } from 'vitest'
import { termsCataloguePath } from '@/core/database/paths'
import type { Policy } from '@/core/records/policy'
import { readDocument, readList } from '@/platform/database'
import { Field } from '@/ui/Field'
import { TextInput } from '@/ui/TextInput'
import { WyborProduktuSprzedazy } from './WyborProduktuSprzedazy'
import { WyborTowarzystwa } from './WyborTowarzystwa'

vi.mock('@/platform/database', async (original) => ({
  ...(await original<object>()),
  readDocument: vi.fn(),
  readList: vi.fn(),
}))

const segments = { Autocasco: 'Komunikacja', 'Auto Plus': 'Komunikacja', 'Dom i ogród': 'Dom' }
const produkty = Object.entries(segments).map(([name, segment]) => ({ id: name, name, segment, company: 'Warta SA' }))
const catalogue = { produkty: [...produkty, { id: 'life', name: 'Życie', segment: 'Życie', company: 'PZU' }] }
const asker = { user: { email: 'agent@kelvo.example' }, orgId: 'biuro' }

vi.mocked(readDocument).mockImplementation(async (_db, path) =>
  path.join() === termsCataloguePath().join()
    ? { id: '_katalog', ...catalogue }
    : { id: '', pilotSzkody: { wszyscy: true } },
)
vi.mocked(readList).mockImplementation(async (_db, path) => [
  { id: `${path.at(-2)} v1`, data_od: '2020-01-01', owu_url: 'https://tu.example/owu.pdf' },
])

const shown = () => JSON.parse(screen.getByTestId('policy').textContent)

function Form({ start }: { start: Policy }) {
  const [polisa, setPolisa] = useState(start)
  const set = (field: keyof Policy) => (value: unknown) => setPolisa((old) => ({ ...old, [field]: value }))
  return (
    <>
      <output data-testid="policy">{JSON.stringify(polisa)}</output>
      <Field label="Towarzystwo">
        <WyborTowarzystwa {...asker} polisa={polisa} onTowarzystwo={set('insurer')} onOwu={set('owu')}>
          <TextInput value={polisa.insurer} onChange={set('insurer')} />
        </WyborTowarzystwa>
      </Field>
      <Field label="Produkt">
        <WyborProduktuSprzedazy {...asker} polisa={polisa} onProdukt={set('product')} onOwu={set('owu')}>
          <TextInput value={polisa.product} onChange={set('product')} />
        </WyborProduktuSprzedazy>
      </Field>
    </>
  )
}

test('a product chosen from the library brings its terms along, until the policy gets another insurer', async () => {
  render(<Form start={{ insurer: '', policyCategory: 'motor', startDate: '2024-05-01' }} />)
  await user.type(await screen.findByRole('combobox', { name: 'Towarzystwo' }), 'tuir w{Enter}')
  expect(shown().insurer).toBe('Warta SA')

  const product = screen.getByRole<HTMLInputElement>('combobox', { name: 'Produkt' })
  await user.click(product)
  expect((await screen.findAllByRole('option')).map(({ textContent }) => textContent)).toEqual([
    'Auto Plus',
    'Autocasco',
    'Dom i ogród',
  ])
  expect(screen.getByRole('group', { name: 'Pozostałe produkty tego towarzystwa' })).toBeTruthy()
  await user.click(screen.getByRole('option', { name: 'Autocasco' }))
  await waitFor(() => expect(shown().owu?.wersja?.id).toBe('Autocasco v1'))
  expect(shown()).toMatchObject({ product: 'Autocasco', owu: { produktId: 'Autocasco', dodatki: [] } })

  const replaceBy = async (input: HTMLElement, text: string) => {
    await user.tripleClick(input)
    await user.keyboard(`${text}{Enter}`)
  }
  await replaceBy(product, 'Flota')
  expect(shown()).toMatchObject({ product: 'Flota', owu: { produktId: '', wersja: null } })
  expect(product.value).toBe('Flota')

  await replaceBy(product, 'plus')
  await replaceBy(screen.getByRole('combobox', { name: 'Towarzystwo' }), 'pzu')
  expect(shown()).toMatchObject({ insurer: 'PZU', owu: null })
})

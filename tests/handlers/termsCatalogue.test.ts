import { afterAll, beforeAll, expect, test } from 'vitest'
import { termsCataloguePath, termsProductPath } from '@/core/paths'
import type { KatalogOwu, ParametryOwu } from '@/core/records/terms'
import { przebudujKatalogOwu, wczytajKatalogOwu } from '@/terms/catalogue'
import { decideOnParameters } from '@/terms/console/decideOnParameters'
import type { TestPerson } from '@server/testing/startTestServer'
import { closeTabsAnd, openTabAs } from '../support/officeTabs'
import { startTestOffice, type TestOffice } from '../support/testOffice'

let server: TestOffice
let owner: TestPerson
beforeAll(async () => {
  server = await startTestOffice()
  owner = await server.addPerson('owner')
})
afterAll(() => closeTabsAnd(server))

const addProduct = (id: string) => server.documents.set(termsProductPath(id), { name: id, company: 'Warta' })

test('the catalogue follows the products, and keeps which of them can be searched', async () => {
  const db = openTabAs(server.url, owner)
  await addProduct('dom')
  expect(await wczytajKatalogOwu(db)).toMatchObject([{ id: 'dom', segment: 'Inne', tresc: true }])

  await przebudujKatalogOwu(db)
  const { produkty } = (await server.documents.find<KatalogOwu>(termsCataloguePath()))!
  expect(produkty).toMatchObject([{ id: 'dom', tresc: false }])
  await server.documents.update(termsCataloguePath(), { produkty: [{ ...produkty[0], tresc: true }] })
  await addProduct('auto')
  await Promise.all([przebudujKatalogOwu(db), przebudujKatalogOwu(openTabAs(server.url, owner))])
  expect(await wczytajKatalogOwu(db)).toMatchObject([
    { id: 'auto', tresc: false },
    { id: 'dom', tresc: true, status: 'w_sprzedazy', grupowy: false },
  ])
})

test('the parameters of the next edition take the whole place of the last', async () => {
  await addProduct('zdrowie')
  const parameters = (name: string) => termsProductPath('zdrowie', 'parametry', name)
  const [before, after] = [{ wspolne: { karencja: { brak: true } } }, { wspolne: { wiek: { brak: true } } }]
  const read = { formatWersja: 2, dane: after, wersjaId: 'v2' }
  await server.documents.set(parameters('aktualne'), { formatWersja: 2, dane: before, status: 'zweryfikowane' })
  await server.documents.set(parameters('nowe'), read)

  const checked = { productId: 'zdrowie', parameters: read, dane: after, areNew: true }
  await decideOnParameters(openTabAs(server.url, owner), checked, 'zweryfikowane')
  expect(await server.documents.find(parameters('aktualne'))).toMatchObject({ ...read, status: 'zweryfikowane' })
  expect((await server.documents.find<ParametryOwu>(parameters('aktualne')))?.dane).toEqual(after)
  expect(await server.documents.find(parameters('nowe'))).toBeNull()
})

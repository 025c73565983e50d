import { afterAll, beforeAll, expect, test } from 'vitest'
import { termsCataloguePath, termsProductPath } from '@/core/paths'
import type { KatalogOwu } from '@/core/records/terms'
import { przebudujKatalogOwu, wczytajKatalogOwu } from '@/terms/catalogue'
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

import { afterAll, beforeAll, expect, test } from 'vitest'
import { ServerTime } from '@/core/database/documents'
import { storagePath, termsCataloguePath, termsProductPath } from '@/core/database/paths'
import type { Lead } from '@/core/records/lead'
import type { DaneParametrow, ParametryOwu, PlikOwu, ProduktOwu, WersjaOwu } from '@/core/records/terms'
import { documentationOf } from '@/terms/analyser/searchTerms'
import { wczytajKatalogOwu } from '@/terms/catalogue'
import { policzSwiadczenia } from '@/terms/detector/policzSwiadczenia'
import { rozpoznajZdarzenie } from '@/terms/detector/rozpoznajZdarzenie'
import { szukaneProdukty, wczytajParametryPolis } from '@/terms/policyTerms'
import { fileAddress } from '@server/files/fileAddress'
import type { TestPerson } from '@server/testing/startTestServer'
import { closeTabsAnd, openTabAs } from '../support/officeTabs'
import { printTerms } from '../support/printedTerms'
import { startTestOffice, type TestOffice } from '../support/testOffice'

const stroke = 'Ochrona z tytułu udaru mózgu rozpoczyna się po upływie dziewięćdziesięciu dni od początku ochrony.'
const scopes = {
  udarMozgu: `${stroke} Za udar mózgu wypłacamy pięćdziesiąt tysięcy złotych jednorazowego świadczenia.`,
  zawalSerca: 'Za zawał serca potwierdzony dokumentacją medyczną wypłacamy czterdzieści tysięcy złotych.',
  pobytWSzpitaluChoroba: 'Za każdy dzień nieprzerwanego pobytu w szpitalu spowodowanego chorobą płacimy sto złotych.',
  pobytWSzpitaluNw: 'Za każdy dzień pobytu w szpitalu wskutek nieszczęśliwego wypadku płacimy dwieście złotych.',
  operacje: 'Za przeprowadzenie operacji chirurgicznej wymienionej w tabeli wypłacamy odpowiedni procent sumy.',
  smierc: 'W razie śmierci ubezpieczonego uposażonemu przysługuje świadczenie w wysokości sumy ubezpieczenia.',
  niezdolnoscDoPracyTrwala:
    'Za całkowitą i trwałą niezdolność do wykonywania jakiejkolwiek pracy zarobkowej płacimy rentę.',
}
const exclusion =
  'Nie odpowiadamy za zdarzenia spowodowane umyślnym samookaleczeniem lub próbą samobójczą ubezpieczonego.'
const reporting = 'Zdarzenie należy zgłosić niezwłocznie, nie później niż w ciągu czternastu dni od jego zaistnienia.'
const terms = {
  paragraphs: [...Object.values(scopes), exclusion, reporting].flatMap((provision, index) => [
    `§ ${index + 1}. Postanowienia szczegółowe obowiązujące strony niniejszej umowy ubezpieczenia.`,
    provision,
  ]),
  footnote: '1) w rozumieniu ustawy o działalności ubezpieczeniowej i reasekuracyjnej',
  table: [
    ['Przeszcze', 'pienie', '100% sumy'],
    ['Apendekto', 'mia', '20% sumy'],
  ] as const,
}
const modelSays = {
  wersjaOwu: { kod: 'SZ/2024', dataOd: '2024-03-01' },
  zakresy: Object.entries(scopes).map(([kod, cytat]) => ({
    kod,
    status: 'objete',
    cytat,
    kwota: 50_000,
    karencjaDni: kod === 'udarMozgu' ? 90 : 0,
  })),
  zycieZdrowie: { operacjeTabela: [{ nazwa: 'Apendektomia', procentSumy: 20, cytat: 'Apendektomia 20% sumy' }] },
  wylaczenia: [{ opis: 'samookaleczenie', cytat: exclusion }],
  wspolne: { terminZgloszeniaSzkody: { wpisy: [{ liczba: 14, jednostka: 'dni', cytat: reporting }] } },
}

let server: TestOffice
let owner: TestPerson
beforeAll(async () => {
  const generate = async () => ({ text: JSON.stringify(modelSays), sources: [] })
  server = await startTestOffice({ providers: { ai: { generate, readImages: async () => '' } } })
  owner = await server.addPerson('owner')
})
afterAll(() => closeTabsAnd(server))

async function upload(id: string, pdf: Buffer): Promise<void> {
  const { documents, files, settings } = server
  const url = fileAddress(settings, await files.save(storagePath('owu_source', id, 'owu.pdf'), pdf))
  await documents.set(termsProductPath(id), { name: id, company: 'Modrzew' } satisfies ProduktOwu)
  const file: PlikOwu = { label: 'OWU', url, totalPages: 3, addedAt: new ServerTime(0), wczytany: true }
  await documents.set(termsProductPath(id, 'files', 'f'), file)
}

test('terms printed with parted words keep all that they promise, up to the answer for a client', async () => {
  const { documents } = server
  const kinds = { dzielone: true, cale: false }
  const produkty = Object.keys(kinds).map((id) => ({
    id,
    name: id,
    company: 'Modrzew',
    segment: 'Życie',
    tresc: false,
  }))
  await documents.set(termsCataloguePath(), { produkty })
  for (const [id, isHyphenated] of Object.entries(kinds)) await upload(id, await printTerms(terms, isHyphenated))
  await server.jobs.workQueue(new Date(Date.now() + 60_000))

  const read = async (id: string) =>
    (await documents.find<ParametryOwu>(termsProductPath(id, 'parametry', 'aktualne')))?.dane as DaneParametrow
  const dane = await read('dzielone')
  expect(dane.zakresy?.map(({ kod }) => kod)).toEqual(Object.keys(scopes))
  expect([dane.wylaczenia, dane.wspolne?.terminZgloszeniaSzkody.wpisy, dane.zycieZdrowie?.operacjeTabela]).toEqual([
    [expect.anything()],
    [expect.anything()],
    [expect.anything()],
  ])
  expect((await read('cale')).zakresy?.map(({ kod }) => kod)).toEqual(Object.keys(scopes))

  const db = openTabAs(server.url, owner)
  const catalogue = await wczytajKatalogOwu(db)
  const product = catalogue.filter(({ id }) => id === 'dzielone')
  const library = { db, analyzerChunkCache: new Map() }
  expect(await documentationOf(library, product, 'Od kiedy działa ochrona na udar?')).toContain(stroke)

  await documents.update(termsProductPath('dzielone', 'parametry', 'aktualne'), { status: 'zweryfikowane' })
  expect(await documents.find<WersjaOwu>(termsProductPath('dzielone', 'wersje', 'v1'))).toMatchObject({
    kod_owu: 'SZ/2024',
    data_od: '2024-03-01',
  })
  const policy = {
    insurer: 'Modrzew',
    product: 'dzielone',
    number: '1',
    startDate: '2025-01-01',
    owuProductId: 'dzielone',
  }
  const lead = { id: 'l', name: 'Anna Lis', policies: [policy] } as Lead
  const opis = 'Anna miała udar'
  const event = {
    opis,
    data: '2026-03-10',
    osoba: '',
    przyczyna: '',
    relacja: 'ubezpieczony',
    procentUszczerbku: '',
  } as const
  const said = { ...event, rodzaje: [], dni: null, dniOIOM: null, ...rozpoznajZdarzenie(opis) }
  const [result] = policzSwiadczenia(lead, said, await wczytajParametryPolis(db, szukaneProdukty(lead), catalogue))
  expect(result.pozycje).toMatchObject([{ kod: 'udarMozgu', stan: 'nalezne', kwota: { min: 50_000 } }])
})

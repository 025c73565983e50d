/*
 * Runs the terms jobs end to end on a test server: documents are written, the queue is worked as
 * of a chosen time, and the stored results are compared. Model and web answer from answerTo and
 * the map web, which the tests change as they go. The first three tests share the product dom and
 * need their order, since each builds on the text and changes that the one before left. The last
 * two have products of their own.
 */
import { PDFDocument } from '@cantoo/pdf-lib'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { ServerTime } from '@/core/database/documents'
import {
  storagePath,
  termsCataloguePath,
  termsChangesPath,
  termsPostingsPath,
  termsProductPath,
} from '@/core/database/paths'
import type { FragmentOwu, ParametryOwu, ProduktOwu, WersjaOwu, ZmianaOwu } from '@/core/records/terms'
import { fileAddress } from '../files/fileAddress'
import type { WebAnswer } from '../providers/contract'
import { enqueue } from './frame/enqueue'
import { startTestServer, type TestServer } from '../testing/startTestServer'

const createdAt = new ServerTime(0)
/**
 * Plain letters only: pdfOf draws it in the default font, whose encoding has no ł and would make
 * drawText throw.
 */
const quote = 'Za pobyt w szpitalu placimy 150 zl za dzien.'
/**
 * Parts of this must not reach the stored parameters as they are: the terms have no page 9, one
 * amount is a string, and the sentence about a million stands in no text.
 */
const modelSays = {
  nazwaZDokumentu: 'Spokojny Dom',
  wspolne: {
    terminZgloszeniaSzkody: {
      wpisy: [{ liczba: 48, jednostka: 'godzin', cytat: 'zglosic w ciagu 48 godzin', strona: 9 }],
    },
  },
  zakresy: [
    { kod: 'pobytWSzpitaluNw', status: 'objete', kwota: '150', cytat: quote },
    { kod: 'smierc', status: 'objete', kwota: 1_000_000, cytat: 'Za smierc placimy milion zlotych.' },
  ],
}

/**
 * Looked up at each fetch. An entry replaces only the fields it names, so { status: 410 } keeps
 * the empty body; an address without an entry answers 404.
 */
const web = new Map<string, Partial<WebAnswer>>()
/**
 * The provider calls this through the variable, so a test that assigns another function changes
 * the next answers.
 */
let answerTo = (_prompt: string) => JSON.stringify(modelSays)
let server: TestServer
beforeAll(async () => {
  server = await startTestServer({
    providers: {
      ai: {
        generate: async ({ contents }) => ({ text: answerTo(contents[0].text), sources: [] }),
        readImages: async () => '',
      },
      web: { fetch: async (url) => ({ url, status: 404, body: Buffer.of(), ...web.get(url) }) },
    },
  })
})
afterAll(() => server.close())

async function pdfOf(text: string): Promise<Buffer> {
  const pdf = await PDFDocument.create()
  pdf.addPage().drawText(text, { size: 10 })
  return Buffer.from(await pdf.save())
}

const find = <T>(...path: string[]) => server.documents.find<T>(termsProductPath('dom', ...path))
/**
 * Tells how many chunks of dom are filed under a word, which must be given as the index spells it.
 */
const chunksWith = async (word: string) => (await server.documents.list(termsPostingsPath('dom', word))).length
const inMinutes = (minutes: number) => new Date(Date.now() + minutes * 60_000)

test('uploaded terms can be searched, and their parameters wait for a person', async () => {
  const { documents, files, settings } = server
  // The PDF itself says only x. Words found later must therefore come from the page document
  // stored below.
  const url = fileAddress(settings, await files.save(storagePath('owu_source', 'dom', 'owu.pdf'), await pdfOf('x')))
  await documents.set(termsProductPath('dom'), { name: 'Dom', company: 'Modrzew', createdAt } satisfies ProduktOwu)
  const entry = { id: 'dom', name: 'Dom', company: 'Modrzew', segment: 'Dom', grupowy: false, status: '', tresc: false }
  await documents.set(termsCataloguePath(), { produkty: [entry], updatedAt: createdAt })
  const file = { label: 'OWU', url, totalPages: 1, stronyZTekstem: 1, addedAt: createdAt }
  await documents.set(termsProductPath('dom', 'files', 'f'), file)
  const page = { pageNumber: 1, content: `${quote} Zdarzenie nalezy zglosic w ciagu 48 godzin.` }
  await documents.set(termsProductPath('dom', 'files', 'f', 'pages', 'p'), page)
  await server.jobs.workQueue(inMinutes(1))
  // The page is there, but its file is not yet marked wczytany, so nothing may be indexed.
  expect(await chunksWith('szpitalu')).toBe(0)

  await documents.update(termsProductPath('dom', 'files', 'f'), { wczytany: true })
  await server.jobs.workQueue(inMinutes(1))
  // Quote and sentence fit into one chunk, far below 1200 characters. It is found by a whole word,
  // by the beginning of a long one and by a number.
  expect(await Promise.all(['szpitalu', 'szpita', '150'].map(chunksWith))).toEqual([1, 1, 1])
  expect(await find<ProduktOwu>()).toMatchObject({ owu_url: url, parametry_stan: 'do_weryfikacji' })
  expect(await documents.find(termsCataloguePath())).toMatchObject({ produkty: [{ tresc: true }] })

  // What the model invented is gone; hours have become days, and the page is the real one.
  const parameters = await find<ParametryOwu>('parametry', 'aktualne')
  // No status means that no person has verified them.
  expect(parameters?.status).toBeUndefined()
  expect(parameters?.dane.zakresy).toEqual([expect.objectContaining({ kwota: 150, strona: 1 })])
  expect(parameters?.dane.wspolne).toMatchObject({
    terminZgloszeniaSzkody: { wpisy: [{ liczba: 2, jednostka: 'dni', strona: 1 }] },
  })
})

test('approved terms are fetched and take the place of the old text; later the monitor notices what changed', async () => {
  const { documents } = server
  const address = 'https://modrzew.example/owu/dom-2026.pdf'
  web.set(address, { status: 200, body: await pdfOf('Dach naprawiamy w ciagu 7 dni.') })
  const version: Partial<WersjaOwu> = { owu_url: address, status: 'aktualna', zindeksowana: false }
  // Without the uploaded file, the text can only come from the approved address.
  await documents.delete(termsProductPath('dom', 'files', 'f'))
  await documents.set(termsProductPath('dom', 'wersje', 'v2'), version)
  await documents.update(termsProductPath('dom'), { owu_url: address, aktualnaWersjaId: 'v2', do_wgrania: true })
  await server.jobs.workQueue(inMinutes(1))
  // The 0 shows that the postings of the replaced chunk went too, not just the chunk.
  expect(await Promise.all(['szpitalu', 'dach'].map(chunksWith))).toEqual([0, 1])
  const chunks = await documents.list<FragmentOwu>(termsProductPath('dom', 'chunks'))
  expect(chunks.map(({ text }) => text)).toEqual(['Dach naprawiamy w ciagu 7 dni.'])
  // The monitor compares this SHA-256, 64 hex digits long, with that of the file it fetches.
  expect(await find<WersjaOwu>('wersje', 'v2')).toMatchObject({
    zindeksowana: true,
    hash: expect.stringMatching(/^\w{64}$/),
  })

  // Seven days in a row, because the night on which a product is looked at follows from its id:
  // one of them is the night of dom. The queue is worked an hour after each timed run. The result
  // holds all changes so far, not just those of this week.
  const week = async (start: number) => {
    for (let day = start; day < start + 7; day++) {
      await server.jobs.runTimed(inMinutes(day * 24 * 60))
      await server.jobs.workQueue(inMinutes(day * 24 * 60 + 60))
    }
    return (await documents.list<ZmianaOwu>(termsChangesPath())).map(({ typ, kandydaci }) => [typ, kandydaci])
  }
  // The file is the same, and the folder and the site answer 404, so there is nothing to tell.
  expect(await week(0)).toEqual([])
  web.set(address, { status: 410 })
  // Without digits and signs, dom-2026.pdf and dom-2027.pdf both become dompdf. The ftp link would
  // match by name but is no web link, and auto-2027.pdf becomes autopdf.
  const links = '<a href="dom-2027.pdf">OWU</a> <a href="ftp://x/dom-2028.pdf">x</a> <a href="auto-2027.pdf">x</a>'
  web.set('https://modrzew.example/owu/', { status: 200, body: Buffer.from(links) })
  const found = [['martwy_link', ['https://modrzew.example/owu/dom-2027.pdf']]]
  expect(await week(7)).toEqual(found)
  // The link is still dead, yet the list has not grown: the same finding leads to the same
  // document id.
  expect(await week(14)).toEqual(found)
})

test('an approved address without a PDF comes back for a decision, and the same address can be approved again', async () => {
  const { documents } = server
  const address = 'https://modrzew.example/owu-dom'
  // The address is the same at each approval; the version id is what differs.
  const approve = async (id: string) => {
    await documents.set(termsProductPath('dom', 'wersje', id), { owu_url: address, status: 'aktualna' })
    await documents.update(termsProductPath('dom'), { owu_url: address, aktualnaWersjaId: id, do_wgrania: true })
  }
  web.set(address, { status: 200, body: Buffer.from('<h1>OWU Dom</h1>') })
  await approve('v3')
  // The clock moves on an hour at each turn, so that tries put off until later get their chance
  // before the result is checked.
  for (let hour = 1; hour <= 12; hour++) await server.jobs.workQueue(inMinutes(hour * 60))
  const changes = await documents.list<ZmianaOwu>(termsChangesPath())
  // Filtered by address, as the dead link from the test before is still in the list.
  expect(changes.filter(({ url_stary }) => url_stary === address)).toMatchObject([
    { typ: 'martwy_link', status: 'nowa' },
  ])
  // The text of the earlier edition stays searchable when the new address yields no PDF.
  expect(await chunksWith('dach')).toBe(1)

  web.set(address, { status: 200, body: await pdfOf('Dach naprawiamy, okna szklimy.') })
  await approve('v4')
  await server.jobs.workQueue(inMinutes(13 * 60))
  // This word stands only in the second PDF, so a hit proves that it was read.
  expect(await chunksWith('okna')).toBe(1)
})

test('verified parameters stay in force while the same terms are read anew, and while new ones wait', async () => {
  const { documents } = server
  const address = 'https://modrzew.example/owu/auto.pdf'
  web.set(address, { status: 200, body: await pdfOf(`${quote} Zdarzenie nalezy zglosic w ciagu 48 godzin.`) })
  const at = (...path: string[]) => termsProductPath('auto', ...path)
  await documents.set(at(), { name: 'Auto', company: 'Modrzew', owu_url: address, createdAt } satisfies ProduktOwu)
  await server.jobs.workQueue(inMinutes(1))
  const verified = { status: 'zweryfikowane', dane: { wersjaOwu: { kod: 'A/2', dataOd: '01.03.2024' } } }
  // A person's check, merged into what the model read. The follower of the parameters then copies
  // code and day to the version, 01.03.2024 as 2024-03-01.
  await documents.set(at('parametry', 'aktualne'), verified, { merge: true })
  await documents.update(at(), { parametry_stan: 'zweryfikowane' })
  expect(await documents.find(at('wersje', 'v1'))).toMatchObject({ data_od: '2024-03-01', kod_owu: 'A/2' })

  // First the stored text is another one than the PDF's; then the insurer changes the file.
  const [chunk] = await documents.list<FragmentOwu>(at('chunks'))
  const indexAnew = async () => {
    await documents.batch((batch) => enqueue(batch, 'termsIndexer', { productId: 'auto' }))
    await server.jobs.workQueue(inMinutes(1))
    return documents.find<ProduktOwu>(at())
  }
  // With its only chunk gone, the product has no stored words, so indexing the unchanged PDF
  // reports new ones. The verified state must outlast that.
  await documents.delete(at('chunks', chunk.id))
  expect(await indexAnew()).toMatchObject({ parametry_stan: 'zweryfikowane', parametry_powod: 'nowy_tekst' })
  web.set(address, { status: 200, body: await pdfOf('Calkiem inny dokument tego towarzystwa.') })
  await indexAnew()
  // The other text behind the same address has not replaced the chunk.
  expect((await documents.list<FragmentOwu>(at('chunks'))).map(({ text }) => text)).toEqual([chunk.text])

  // The follower compares this time before and after the write; a different one asks for a new
  // reading.
  await documents.update(at(), { parametry_zlecono: new ServerTime(1) })
  await server.jobs.workQueue(inMinutes(1))
  expect(await documents.find(at())).toMatchObject({ parametry_stan: 'do_weryfikacji', parametry_powod: null })
  expect(await documents.find(at('parametry', 'aktualne'))).toMatchObject(verified)
  // Since aktualne is verified, the new reading is put beside it.
  expect(await documents.find(at('parametry', 'nowe'))).toMatchObject({ dane: { nazwaZDokumentu: 'Spokojny Dom' } })
})

test('where an answer is cut off, less is asked at a time; a deleted file leaves the index, and the console the reason', async () => {
  const { documents, files, settings } = server
  const url = fileAddress(settings, await files.save(storagePath('owu_source', 'dlugi', 'owu.pdf'), await pdfOf('x')))
  const at = (...path: string[]) => termsProductPath('dlugi', ...path)
  await documents.set(at(), { name: 'Długi', company: 'Modrzew', createdAt } satisfies ProduktOwu)
  const file = { label: 'OWU', url, totalPages: 1, stronyZTekstem: 1, addedAt: createdAt, wczytany: true }
  // 300 times 43 characters are 12,900, which is below the longest portion, so all of it is asked
  // at once at first.
  const content = `${'Postanowienia wspolne dla wszystkich umow. '.repeat(300)} ${quote}`
  await documents.set(at('files', 'f', 'pages', '1'), { pageNumber: 1, content })
  const asked: number[] = []
  // A long prompt gets JSON that breaks off inside a string, which cannot be parsed and makes the
  // job halve the portion.
  answerTo = (prompt) => {
    asked.push(prompt.length)
    return prompt.length > 10_000 ? '{"zakresy": [{"kod": "po' : JSON.stringify(modelSays)
  }
  await documents.set(at('files', 'f'), file)
  await server.jobs.workQueue(inMinutes(1))
  // Once for the whole, then once for each half.
  expect(asked).toHaveLength(3)
  // toMatchObject also compares the length of an array: there must be two entries, whatever the
  // second holds.
  expect(await documents.find(at('parametry', 'aktualne'))).toMatchObject({ dane: { zakresy: [{ strona: 1 }, {}] } })

  await documents.delete(at('files', 'f'))
  await server.jobs.workQueue(inMinutes(1))
  expect(await documents.list(at('chunks'))).toEqual([])
  expect(await documents.find(at())).toMatchObject({ parametry_powod: 'brak_tekstu' })
})

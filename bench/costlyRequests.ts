// How long others wait while somebody sends a request, or a file, that was made to keep the server busy.
import { once } from 'node:events'
import { setTimeout as sleep } from 'node:timers/promises'
import { Worker } from 'node:worker_threads'
import { deflateSync } from 'node:zlib'
import { strToU8, zipSync } from 'fflate'
import {
  dataPath,
  globalCalendarCollection,
  jobOffersCollection,
  leadIndexCollection,
  leadPath,
  mailQueueCollection,
  needsAnalysesCollection,
  personalNotesCollection,
  systemConfigPath,
  userPath,
} from '@/core/database/paths'
import { newMailQueueItem, plainMailTemplate } from '@/core/email/mailQueueItem'
import { statusSprzedana } from '@/core/leads/leadVocabulary'
import { normalizujDokumentApk } from '@/core/needs/needsDocument'
import { addDaysIso } from '@/core/time/days'
import { dzisIso } from '@/core/time/today'
import { errorMessage } from '@/core/texts/userError'
import { agreementPdf } from '@server/referrers/agreement'
import { startTestServer, type TestPerson, type TestServer } from '@server/testing/startTestServer'
import type { Figure } from './support/runAll'
import { startTalking, writing } from './support/talking'

const aimMs = 200
const many = <T>(count: number, make: (n: number) => T) => Array.from({ length: count }, (_, n) => make(n))
const offerId = 'a1'.repeat(16)
const wordText = 'word/document.xml'

/** Its list of contents names the one long document again and again. */
function wordNamingOnePart(times: number): Buffer {
  const zip = Buffer.from(zipSync({ [wordText]: strToU8('<w:p>a</w:p>'.repeat(1_250_000)) }))
  const end = zip.length - 22
  const list = zip.readUInt32LE(end + 16)
  const entries = Array.from({ length: times }, () => zip.subarray(list, end))
  const tail = Buffer.from(zip.subarray(end))
  tail.writeUInt16LE(times, 8)
  tail.writeUInt16LE(times, 10)
  tail.writeUInt32LE(times * (end - list), 12)
  return Buffer.concat([zip.subarray(0, list), ...entries, tail])
}

function pdfOfObjectStreams(count: number): Buffer {
  const endless = Buffer.from('\x00\x00\x00\xff\xff'.repeat(600_000), 'latin1')
  const objects = '1 0 obj <</Type /ObjStm>> '.repeat(count)
  return Buffer.concat([Buffer.from(`%PDF-1.7\n${objects}stream\n\x78\x9c`, 'latin1'), endless, Buffer.from('%%EOF')])
}

/** Each unpacks to almost half a megabyte before it turns out to be damaged. */
function pdfOfDamagedStreams(count: number): Buffer {
  const whole = deflateSync(Buffer.alloc(2 ** 20))
  const stream = whole.subarray(0, 500).fill(0xff, 450)
  const one = Buffer.concat([Buffer.from('<</Type /ObjStm>> stream\n'), stream, Buffer.from('\nendstream\n')])
  return Buffer.concat([Buffer.from('%PDF-1.7\n'), ...Array<Buffer>(count).fill(one), Buffer.from('%%EOF')])
}

const compressedBomb = () =>
  Buffer.concat([
    Buffer.from('%PDF-1.7\n<</Type /ObjStm>> stream\n'),
    deflateSync(Buffer.alloc(60 * 2 ** 20)),
    Buffer.from('%%EOF'),
  ])

async function costlyRequests(server: TestServer, person: TestPerson): Promise<Record<string, () => Promise<unknown>>> {
  const owned = { agentUid: person.uid, agentEmail: person.email, orgId: 'biuro', deleted: false }
  await server.documents.set([jobOffersCollection, offerId], { orgId: 'biuro', aktywna: true, tytul: 'Agent' })
  await server.documents.set(leadPath('odd'), { ...owned, name: 'Ola', isAiJSON: true, aiSummary: '{'.repeat(1e6) })
  const { dane } = normalizujDokumentApk({ uzasadnienie: 'w'.repeat(3000), alternatywy: 'w'.repeat(3000) })
  await server.documents.set([needsAnalysesCollection, 'odd'], { leadId: 'odd', wersja: 1, zatwierdzono: '', dane })

  const days = Array.from({ length: 12_000 }, (_, n) => addDaysIso(dzisIso(), 30 - n))
  const policies = days.map((day, n) => ({
    id: `p${n}`,
    insurer: 'PZU',
    startDate: day,
    endDate: addDaysIso(day, 364),
  }))
  await server.documents.set(systemConfigPath(), { panelKlienta: { biura: ['biuro'] } })
  const client = { ...owned, name: 'Flota', clientType: 'Instytucja' as const, status: statusSprzedana, policies }
  await server.documents.set(leadPath('fleet'), client)
  const lent = { agentUid: 'other', agentEmail: 'other', supporterEmail: person.email, isSupportActive: true }
  await server.documents.set(leadPath('lent'), { ...client, ...lent })

  async function post(path: string, body: object, times = 1, by?: TestPerson): Promise<string> {
    const workerData = { url: server.url + path, body: JSON.stringify(body), times, token: by?.token }
    const [statuses] = await once(new Worker('./bench/support/poster.js', { workerData }), 'message')
    return String([...new Set(statuses)])
  }
  const applyWith = (cv: Buffer, nazwa: string, times = 1) => {
    const form = {
      ...{ s: offerId, czasMs: 60_000, imie: 'Ola', nazwisko: 'Nowak', email: 'ola@poczta.pl', telefon: '601234567' },
      ...{ doswiadczenie: 'brak', zgodaRekrutacja: true, zgodaWeryfikacja: true },
      pliki: [{ nazwa, rodzaj: 'cv', dane: cv.toString('base64') }],
    }
    return async () => {
      const status = await post('/api/rekrutacja/zgloszenie', form, times)
      await server.jobs.workQueue()
      return status
    }
  }
  const sender = { uid: person.uid, email: person.email, name: 'Ola' }
  const design = plainMailTemplate('Oferta', 'Dzień dobry')
  const queue = (to: string, recipientName = '', template = design) => {
    const mail = newMailQueueItem({ sender, to, recipientName, template, scenario: 'WELCOME' })
    return async () => {
      await (await server.documentsOf(person)).add([mailQueueCollection], mail)
      await server.jobs.workQueue()
    }
  }
  const letterOf = (texts: string[]) => {
    const plain = plainMailTemplate('Oferta', '')
    return { ...plain, blocks: texts.flatMap((content) => plain.blocks!.map((block) => ({ ...block, content }))) }
  }
  const tags = letterOf(many(2, () => '<b>a</b>'.repeat(12_000)))
  const names = letterOf(many(115, () => '{{imie}}'.repeat(200)))
  /** The calendar link of somebody whom a colleague has invited so often. */
  async function calendarWith(name: string, count: number, length: number) {
    const invited = await server.addPerson(name)
    const { answer } = await server.call(invited, 'kalendarzLink', { akcja: 'utworz', szczegoly: 'pelne', jezyk: 'pl' })
    const entry = {
      user: person.email,
      participants: [invited.email],
      date: '2099-01-05',
      notes: 'x '.repeat(length / 2),
    }
    for (let n = 0; n < count; n++) await server.documents.add(dataPath(globalCalendarCollection), entry)
    return async () => (await fetch(String(answer.link))).text().then(({ length: characters }) => characters)
  }
  const readHugeNotes = await calendarWith('huge', 40, 2_900_000)
  const readManyNotes = await calendarWith('many', 1000, 90_000)
  const readMeetings = await calendarWith('planner', 0, 0)
  const meetings = many(20_000, (n) => ({ id: `m${n}`, date: '2099-01-05', time: '10:00', notes: 'x'.repeat(50) }))
  const ofPlanner = { agentEmail: 'planner@kelvo.example', orgId: 'biuro', deleted: false, name: 'Ola', meetings }
  for (let n = 0; n < 5; n++) await server.documents.set(leadPath(`planned${n}`), ofPlanner)

  const social = await server.addPerson('social')
  const externalContacts = many(14_000, (n) => ({
    uid: 'one',
    email: '',
    name: `${n}`,
    accessLevel: 'chat' as const,
    addedAt: '',
  }))
  await server.documents.update(userPath(social.uid), { externalContacts })
  const referrer = { id: 'odd', orgId: 'biuro', imie: 'Jan', nazwisko: 'Lis', agentUid: person.uid } as never
  const agreement = { tresc: 'w'.repeat(19_800), status: 'do_akceptacji', skrot: '' } as const

  const colleague = await server.addPerson('colleague', { fcmToken: 'phone' })
  await server.documents.set(leadPath('plain'), { ...owned, name: 'Jan', agentUid: colleague.uid })
  await server.documents.set([needsAnalysesCollection, 'plain'], { leadId: 'plain', wersja: 1, zatwierdzono: '', dane })
  const year = new Date().getFullYear() + 2
  /** Also when they ring somebody else, whose phone then rings once. */
  async function appointmentsAtOneMinute(count: number) {
    const entry = { date: `${year}-01-12`, time: '10:00', notes: 'Narada', participants: [colleague.email] }
    const documents = await server.documentsOf(person)
    for (let first = 0; first < count; first += 100) {
      await documents.batch((batch) => {
        for (let n = first; n < first + 100; n++) {
          const own = { ...entry, user: person.email, createdBy: person.email, orgId: 'biuro' }
          batch.set(dataPath(globalCalendarCollection, `meeting${n}`), own)
        }
      })
    }
    const at = new Date(`${year}-01-12T09:00Z`)
    await server.jobs.runTimed(at)
    await server.jobs.workQueue(at)
  }
  async function manyPdfs() {
    const wanted = (id: string) => ({ akcja: 'pobierz', id })
    const many = post('/fn/analizaPotrzeb', wanted('odd'), 150, person)
    await sleep(1000)
    const startedAt = performance.now()
    const { status } = await server.call(colleague, 'analizaPotrzeb', wanted('plain'))
    const seconds = ((performance.now() - startedAt) / 1000).toFixed(1)
    await many
    return `the colleague's after ${seconds} s, ${status}`
  }

  for (let first = 0; first < 20_000; first += 1000) {
    const refuser = { orgId: 'biuro', deleted: false, refusesContact: true }
    const keysOf = (n: number) => ({ emailKeys: [`r${n}@poczta.pl`], phoneKeys: [`6${String(n).padStart(8, '0')}`] })
    await server.documents.batch((batch) => {
      for (let n = first; n < first + 1000; n++)
        batch.set([leadIndexCollection, `refuser${n}`], { ...refuser, ...keysOf(n) })
    })
  }

  // What else those years bring to 20,000 clients is not to be measured with the appointments.
  await server.jobs.runTimed(new Date(`${year}-01-12T08:50Z`))

  return {
    'nothing at all': () => sleep(2000),
    'a CV of 1.5 million "<"': applyWith(Buffer.from(zipSync({ [wordText]: strToU8('<'.repeat(1.5e6)) })), 'cv.docx'),
    'a CV that names one document 200 times': applyWith(wordNamingOnePart(200), 'cv.docx'),
    'a CV of a thousand object streams': applyWith(pdfOfObjectStreams(1000), 'cv.pdf'),
    'a CV of damaged streams': applyWith(pdfOfDamagedStreams(6500), 'cv.pdf'),
    'eight CVs of damaged streams at once': applyWith(pdfOfDamagedStreams(6500), 'cv.pdf', 8),
    '3000 appointments at one minute that ring a colleague': () => appointmentsAtOneMinute(3000),
    '150 PDFs at once': manyPdfs,
    'a CV that swells': applyWith(compressedBomb(), 'cv.pdf'),
    'an application with an endless name': () =>
      post('/api/rekrutacja/zgloszenie', { s: offerId, czasMs: 60_000, imie: '1 '.repeat(4e6) }),
    'an application of wrong values': async () =>
      server.call(null, '/api/rekrutacja/zgloszenie', { sprzedawal: many(240_000, () => 1) }),
    'a mail in an office where 20,000 have refused': queue('ola@poczta.pl', 'Ola'),
    'a mail to an endless address': queue(`a@${'a.'.repeat(100_000)} b`),
    'a mail full of names': queue('ola@poczta.pl', 'x'.repeat(2000), names),
    'a mail full of tags': queue('ola@poczta.pl', 'Ola', tags),
    'a calendar link over notes of 2.9 MB': readHugeNotes,
    'a calendar link over a thousand invitations': readManyNotes,
    'twenty readings of it at once': async () => Promise.all(many(20, readManyNotes)).then(([length]) => length),
    'a calendar link over 100,000 meetings': readMeetings,
    '150 wrong passwords at once': () => post('/accounts/sign-in', { email: person.email, password: 'wrong' }, 150),
    'a new phone number beside 14,000 contacts': async () =>
      (await server.documentsOf(social)).update(userPath(social.uid), { phone: '1' }),
    "a client's odd analysis": () => server.call(person, 'gdprExportClient', { leadId: 'odd' }),
    'a needs analysis of long words': () => server.call(person, 'analizaPotrzeb', { akcja: 'pobierz', id: 'odd' }),
    'the portal of a client with 12,000 policies': () =>
      server.call(person, 'panelKlientaAgent', { akcja: 'podglad', leadId: 'fleet' }),
    'a note on such a client of a colleague': async () =>
      (await server.documentsOf(person)).update(leadPath('lent'), { stickyNote: 'x' }),
    'an agreement of one word': () => agreementPdf(server.documents, referrer, agreement),
  }
}

export default async function measureCostlyRequests(): Promise<Figure[]> {
  const server = await startTestServer({ settings: { LOG_LEVEL: 'silent', LIMIT_PUBLIC_FORMS_PER_HOUR: '100' } })
  try {
    const person = await server.addPerson('costly')
    const other = await server.addPerson('other')
    const note = dataPath(personalNotesCollection, 'others')
    await server.documents.set(note, { user: other.email })
    const ordinary = writing((batch) => batch.update(note, { content: 'x' }))

    const figures: Figure[] = []
    for (const [what, send] of Object.entries(await costlyRequests(server, person))) {
      const stopOther = await startTalking(server, other, ordinary, 1)
      const startedAt = performance.now()
      const outcome = await send().catch((error: unknown) => errorMessage(error))
      const seconds = ((performance.now() - startedAt) / 1000).toFixed(1)
      const status = typeof outcome === 'object' ? (outcome as { status?: number } | null)?.status : outcome
      const { waits } = await stopOther()
      const figure = `${Math.round(Math.max(0, ...waits))} ms (done in ${seconds} s${status ? `: ${status}` : ''})`
      figures.push({ what, figure, aim: `under ${aimMs} ms` })
    }
    return figures
  } finally {
    await server.close()
  }
}

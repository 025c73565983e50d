// How long others wait while one connection sends the costliest messages that the server accepts, and what it can keep.
import { setTimeout as sleep } from 'node:timers/promises'
import { setFlagsFromString } from 'node:v8'
import { runInNewContext } from 'node:vm'
import { arrayUnion, documentId, limitTo, where, type Constraint } from '@/core/database/documents'
import { toQuery } from '@/core/database/query'
import { limits } from '@/core/database/wire'
import { dataPath, leadPath, personalNotesCollection } from '@/core/database/paths'
import { startTestServer, type TestPerson, type TestServer } from '@server/testing/startTestServer'
import type { Figure } from './support/runAll'
import { sampleLead } from './support/sampleLead'
import { type Speech, startTalking, writing } from './support/talking'

const lastsMs = 4000
const aimMs = 200
const mostValues = limits.entry.values - 1000

const many = <T>(count: number, make: (n: number) => T) => Array.from({ length: count }, (_, n) => make(n))
const notes = dataPath(personalNotesCollection)
const note = (id: string) => [...notes, id]

/** Each as large as the limits let it be. */
async function costlySpeeches({ documents }: TestServer, person: TestPerson): Promise<Record<string, Speech>> {
  const user = person.email
  const own = (...more: Constraint[]) => toQuery(notes, [where('user', '==', user), ...more])
  const queryOf = (wrong: number): Speech => ({
    messages: [{ t: 'read', n: '@@', query: own({ op: 'in', field: 'user', values: many(wrong, () => []) as never }) }],
  })
  const maps = (count: number) => many(count, (n) => ({ n }))
  const lead = sampleLead(person, 'rivals')
  const entry = { ...lead.history[0], content: 'x', user }
  const history = many(mostValues / 8, (n) => ({ ...entry, id: `h${n}` }))
  const meetings = many(mostValues / 7, (n) => {
    return { id: `m${n}`, date: '2099-01-05', time: '10:00', topic: 'Spotkanie', reminderMinutes: 15 }
  })
  await documents.set(note('long'), { user, list: maps(mostValues / 2) })
  await documents.set(note('text'), { user, text: 'x'.repeat(limits.documentBytes - 1000) })
  await documents.set(leadPath('old'), { ...lead, history })
  await documents.set(leadPath('busy'), lead)
  await documents.set(leadPath('buyer'), { ...lead, history: history.slice(0, 9000) })
  const bought = { status: 'Polisa sprzedana', policies: [{ premium: '@@' }, ...many(9000, () => ({}))] }

  return {
    'nothing at all': { messages: [{ t: 'ping' }] },
    'a note of many maps': writing((batch) => batch.set(note('maps'), { user, list: maps(mostValues / 2) })),
    'a note of many fields': writing((batch) =>
      batch.update(
        note('fields'),
        many(mostValues / 5, (n) => [[`field${n}`], n]),
      ),
    ),
    'many items for a long list': writing((batch) =>
      batch.update(note('long'), { list: arrayUnion(...maps(mostValues / 2)) }),
    ),
    'one item for a long list': writing((batch) => batch.update(note('long'), { list: arrayUnion({ n: -1 }) })),
    'item after item for a long list': writing((batch) => {
      for (let n = 0; n < limits.writesInEntry; n++) batch.update(note('long'), { list: arrayUnion({ n }) })
    }),
    'many small notes': writing((batch) => {
      for (let n = 0; n < limits.writesInEntry; n++) batch.set(note(`small${n}`), { user, content: 'x' })
    }),
    'a client with an endless history': writing((batch) => batch.set(leadPath('new'), { ...lead, history })),
    'endless meetings of a client': writing((batch) =>
      batch.update(leadPath('busy'), { meetings: [{ ...meetings[0], reminderMinutes: '@@' }, ...meetings.slice(1)] }),
    ),
    'one entry for an endless history': writing((batch) =>
      batch.update(leadPath('old'), { history: arrayUnion({ ...entry, id: 'one' }) }),
    ),
    'thousands of policies for a buyer with an endless history': {
      messages: ['Instytucja', 'Osoba'].flatMap(
        (clientType) => writing((batch) => batch.update(leadPath('buyer'), { ...bought, clientType })).messages,
      ),
    },
    'a client full of wrong values': writing((batch) =>
      batch.set(leadPath('new'), { ...lead, history: many(mostValues, () => 1) }),
    ),
    'changes to a long note that is open': {
      ...writing((batch) => batch.update(note('text'), { at: '@@' })),
      first: [{ t: 'listen', q: 1, query: own() }],
    },
    'changes to a note in many short lists': {
      ...writing((batch) => batch.update(note('fields'), { at: '@@' })),
      first: many(limits.listsOnConnection, (n) => ({
        t: 'listen',
        q: n,
        query: own(where(documentId, '>', String(n % 10).repeat(n + 1)), limitTo(1)),
      })),
    },
    'reading long notes': { messages: [{ t: 'read', n: '@@', query: own() }] },
    'counting by many ids': {
      messages: [
        {
          t: 'count',
          n: '@@',
          query: own({ op: 'in', field: documentId, values: many(15_000, (n) => `id${n}`) }),
        },
      ],
    },
    'a query of wrong values, just short enough': queryOf(60_000),
    'a query of wrong values, far too long': queryOf(120_000),
    'opening list after list': {
      messages: [
        { t: 'listen', q: '@@', query: own(where(documentId, '>', '@@')) },
        { t: 'stop', q: '@@' },
      ],
    },
  }
}

const mostHeldMb = 100

/** Of a long note, each with a limit. */
async function memoryOfOpenLists(server: TestServer, person: TestPerson): Promise<Figure> {
  const open = many(limits.listsOnConnection - 10, (n) => {
    const from = where(documentId, '>', `tew${n}`)
    return { t: 'listen', q: n, query: toQuery(notes, [where('user', '==', person.email), from, limitTo(1)]) }
  })
  const before = heldMb()
  const stop = await startTalking(server, person, { messages: [{ t: 'ping' }], first: open }, 1)
  await sleep(4 * lastsMs)
  const held = Math.round(heldMb() - before)
  const { refused } = await stop()
  const figure = [`${held} MB`, ...refused].join(', ')
  return { what: `${open.length} open lists of a long note hold`, figure, aim: `under ${mostHeldMb} MB` }
}

function heldMb(): number {
  setFlagsFromString('--expose-gc')
  runInNewContext('gc')()
  const { heapUsed, external } = process.memoryUsage()
  return (heapUsed + external) / 2 ** 20
}

export default async function measureCostlyMessages(): Promise<Figure[]> {
  const server = await startTestServer()
  try {
    const costly = await server.addPerson('costly', { orgId: 'rivals' })
    const other = await server.addPerson('other')
    await server.documents.set(note('others'), { user: other.email })
    await server.documents.set(note('fields'), { user: costly.email })
    const ordinary = writing((batch) => batch.update(note('others'), { content: 'x' }))

    const figures: Figure[] = []
    for (const [what, speech] of Object.entries(await costlySpeeches(server, costly))) {
      const stopOther = await startTalking(server, other, ordinary, 1)
      const stopCostly = await startTalking(server, costly, speech, 50)
      await sleep(lastsMs)
      const { waits } = await stopOther()
      const { answered, refused } = await stopCostly()
      const remarks = [`${answered} done`, ...refused].join(', ')
      figures.push({ what, figure: `${Math.round(Math.max(...waits))} ms (${remarks})`, aim: `under ${aimMs} ms` })
    }
    return [...figures, await memoryOfOpenLists(server, costly)]
  } finally {
    await server.close()
  }
}

// How long others wait while one connection sends the costliest messages that the server accepts.
import { once } from 'node:events'
import { setTimeout as sleep } from 'node:timers/promises'
import { Worker } from 'node:worker_threads'
import { arrayUnion, documentId, limitTo, where, type Constraint, type Writer } from '@/core/database/documents'
import { collectWrites, toQuery } from '@/core/database/query'
import { limits, socketPath } from '@/core/database/wire'
import { dataPath, leadPath, personalNotesCollection } from '@/core/paths'
import { startTestServer, type TestPerson, type TestServer } from '@server/testing/startTestServer'
import type { Figure } from './support/runAll'
import { sampleLead } from './support/sampleLead'

const lastsMs = 4000
const aimMs = 200
const mostValues = limits.entry.values - 1000

/** What a connection says over and over, and once before. "@@" becomes a new number each time. */
interface Speech {
  messages: object[]
  first?: object[]
}

async function startTalking(server: TestServer, { token }: TestPerson, speech: Speech, ahead: number) {
  const text = (message: object) => JSON.stringify(message).replaceAll('"@@"', '@@')
  const workerData = {
    url: server.url.replace(/^http/, 'ws') + socketPath,
    token,
    first: speech.first?.map(text) ?? [],
    messages: speech.messages.map(text),
    ahead,
    pauseMs: 10,
  }
  const worker = new Worker('./bench/support/talker.js', { workerData })
  await once(worker, 'message')
  worker.postMessage('start')
  return async (): Promise<{ waits: number[]; answered: number; refused: string[] }> => {
    worker.postMessage('stop')
    return (await once(worker, 'message'))[0]
  }
}

const many = <T>(count: number, make: (n: number) => T) => Array.from({ length: count }, (_, n) => make(n))
const notes = dataPath(personalNotesCollection)
const note = (id: string) => [...notes, id]

function writing(write: (batch: Writer) => void): Speech {
  const batch = collectWrites()
  write(batch)
  return { messages: [{ t: 'write', n: '@@', entries: [{ id: 'bench:@@', writes: batch.writes }] }] }
}

/** Each as large as the limits let it be. */
async function costlySpeeches({ documents }: TestServer, person: TestPerson): Promise<Record<string, Speech>> {
  const user = person.email
  const own = (...more: Constraint[]) => toQuery(notes, [where('user', '==', user), ...more])
  const maps = (count: number) => many(count, (n) => ({ n }))
  const lead = sampleLead(person, 'rivals')
  const entry = { ...lead.history[0], content: 'x', user }
  const history = many(mostValues / 8, (n) => ({ ...entry, id: `h${n}` }))
  await documents.set(note('long'), { user, list: maps(mostValues / 2) })
  await documents.set(note('text'), { user, text: 'x'.repeat(limits.documentBytes - 1000) })
  await documents.set(leadPath('old'), { ...lead, history })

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
    'one entry for an endless history': writing((batch) =>
      batch.update(leadPath('old'), { history: arrayUnion({ ...entry, id: 'one' }) }),
    ),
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
    'opening list after list': {
      messages: [
        { t: 'listen', q: '@@', query: own(where(documentId, '>', '@@')) },
        { t: 'stop', q: '@@' },
      ],
    },
  }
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
    return figures
  } finally {
    await server.close()
  }
}

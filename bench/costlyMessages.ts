// How long others wait while one connection sends the costliest messages that the server accepts.
import { once } from 'node:events'
import { setTimeout as sleep } from 'node:timers/promises'
import { Worker } from 'node:worker_threads'
import { arrayUnion, documentId, where, type Writer } from '@/core/database/documents'
import { collectWrites, toQuery } from '@/core/database/query'
import { limits, socketPath } from '@/core/database/wire'
import { dataPath, leadPath, personalNotesCollection } from '@/core/paths'
import { startTestServer, type TestPerson, type TestServer } from '@server/testing/startTestServer'
import type { Figure } from './support/runAll'
import { sampleLead } from './support/sampleLead'

const lastsMs = 4000
const callsAhead = 50
const mostValues = limits.entry.values - 1000

interface Talk {
  waits: number[]
  answered: number
  refusals: string[]
}

async function startTalking(server: TestServer, { token }: TestPerson, call: object, pace: object) {
  const workerData = {
    url: server.url.replace(/^http/, 'ws') + socketPath,
    token,
    message: JSON.stringify(call).replaceAll('"@@"', '@@'),
    ...pace,
  }
  const worker = new Worker('./bench/support/talker.js', { workerData })
  await once(worker, 'message')
  worker.postMessage('start')
  return async (): Promise<Talk> => {
    worker.postMessage('stop')
    const [talk] = await once(worker, 'message')
    return talk
  }
}

function writing(write: (batch: Writer) => void): object {
  const { writes } = (() => {
    const batch = collectWrites()
    write(batch)
    return batch
  })()
  return { t: 'write', n: '@@', entries: [{ id: 'bench:@@', writes }] }
}

const many = <T>(count: number, make: (n: number) => T) => Array.from({ length: count }, (_, n) => make(n))
const note = (id: string) => dataPath(personalNotesCollection, id)

/** Each as large as the limits let it be. */
async function costlyCalls({ documents }: TestServer, person: TestPerson): Promise<Record<string, object>> {
  const user = person.email
  const lead = sampleLead(person, 'rivals')
  const [entry] = lead.history
  const history = many(mostValues / 8, (n) => ({ ...entry, id: `h${n}`, content: 'x', user: 'System' }))
  await documents.set(note('long'), { user, list: many(mostValues / 2, (n) => ({ n })) })
  await documents.set(note('text'), { user, text: 'x'.repeat(limits.documentBytes - 1000) })
  await documents.set(leadPath('old'), { ...lead, history: history.slice(0, 20_000) })

  return {
    'a note of many small maps': writing((batch) =>
      batch.set(note('maps'), { user, list: many(mostValues / 2, () => ({})) }),
    ),
    'a note of many fields': writing((batch) =>
      batch.update(
        note('long'),
        many(mostValues / 6, (n) => [[`field${n}`], n]),
      ),
    ),
    'many items for a long list': writing((batch) =>
      batch.update(note('long'), { list: arrayUnion(...many(mostValues / 2, (n) => ({ n }))) }),
    ),
    'one item for a long list': writing((batch) => batch.update(note('long'), { list: arrayUnion({ n: -1 }) })),
    'one item at a time': writing((batch) => {
      for (let n = 0; n < limits.writesInEntry; n++) batch.update(note('long'), { list: arrayUnion({ n }) })
    }),
    'many small notes': writing((batch) => {
      for (let n = 0; n < limits.writesInEntry; n++) batch.set(note(`small${n}`), { user, content: 'x' })
    }),
    'a lead with an endless history': writing((batch) => batch.set(leadPath('new'), { ...lead, history })),
    'an entry for an endless history': writing((batch) =>
      batch.update(leadPath('old'), { history: arrayUnion({ ...entry, id: 'one', user }) }),
    ),
    'a list of wrong values': writing((batch) =>
      batch.set(leadPath('new'), { ...lead, history: many(mostValues, () => 1) }),
    ),
    'reading long notes': { t: 'read', n: '@@', query: toQuery(note('').slice(0, -1), [where('user', '==', user)]) },
    'a question about many ids': {
      t: 'count',
      n: '@@',
      query: toQuery(note('').slice(0, -1), [
        where('user', '==', user),
        { op: 'in', field: documentId, values: many(15_000, (n) => `id${n}`) },
      ]),
    },
  }
}

export default async function measureCostlyMessages(): Promise<Figure[]> {
  const server = await startTestServer()
  try {
    const costly = await server.addPerson('costly', { orgId: 'rivals' })
    const other = await server.addPerson('other')
    await server.documents.set(note('others'), { user: other.email })
    const write = writing((batch) => batch.update(note('others'), { content: 'x' }))

    const figures: Figure[] = []
    for (const [what, call] of Object.entries({ nothing: { t: 'ping' }, ...(await costlyCalls(server, costly)) })) {
      const stopOther = await startTalking(server, other, write, { ahead: 1, pauseMs: 10 })
      const stopCostly = await startTalking(server, costly, call, { ahead: callsAhead, pauseMs: 5 })
      await sleep(lastsMs)
      const { waits } = await stopOther()
      const { answered, refusals } = await stopCostly()
      figures.push({
        what,
        figure: `${Math.round(Math.max(...waits))} ms for the others (${answered} answered${refusals.map((code) => `, ${code}`).join('')})`,
        aim: 'under 200 ms',
      })
    }
    return figures
  } finally {
    await server.close()
  }
}

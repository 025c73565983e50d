// From an adviser's write on his socket to the last of 50 managers' lists. All browsers are played by the server's own
// process, so the figure includes their reading.
import { setTimeout as sleep } from 'node:timers/promises'
import { leadPath } from '@/core/database/paths'
import { startTestServer, type TestServer } from '@server/testing/startTestServer'
import { bareDatabase } from './support/bareDatabase'
import { percentile } from './support/percentile'
import type { Figure } from './support/runAll'
import { sampleLead } from './support/sampleLead'
import { watchLeads } from './support/watchLeads'

const connections = 1000
const watchers = 50
const writes = 300
const pauseMs = 10
const orgId = 'watched'

async function connectManager(server: TestServer, number: number, office: string) {
  const person = await server.addPerson(`manager${number}`, { orgId: office, role: 'Manager Zespołu' })
  return watchLeads(server, person, { orgId: office, widziCaleBiuro: true })
}

/** The times in milliseconds, without the first tenth, which warms up. */
async function timesOf(run: (round: number) => Promise<unknown>): Promise<number[]> {
  const times: number[] = []
  for (let round = 0; round < writes; round++) {
    const start = performance.now()
    await run(round)
    times.push(performance.now() - start)
    await sleep(pauseMs)
  }
  return times.slice(writes / 10)
}

export default async function measureLiveDelivery(): Promise<Figure[]> {
  const server = await startTestServer()
  try {
    const adviser = await server.addPerson('adviser', { orgId })
    const lead = sampleLead(adviser, orgId)
    await server.documents.set(leadPath('lead'), lead)
    const { client } = await watchLeads(server, adviser)

    const connect = (first: number, office: string) =>
      Promise.all(Array.from({ length: watchers }, (_, n) => connectManager(server, first + n, office)))
    const watching = await connect(0, orgId)
    for (let first = watchers; first < connections; first += watchers) await connect(first, `office${first}`)

    const delivered = await timesOf(async (round) => {
      const arrivals = watching.map(({ picture }) => new Promise((resolve) => (picture.onDelivery = resolve)))
      const [answer] = await client.write(client.entry((batch) => batch.update(leadPath('lead'), { name: `${round}` })))
      if ('code' in answer) throw new Error(`The write was refused: ${answer.code}`)
      await Promise.all(arrivals)
    })
    const writeBare = await bareDatabase(server.pool)
    const committed = await timesOf((round) => writeBare(['lead', 'index'], { ...lead, name: `${round}` }))

    const spread = (times: number[]) =>
      `${percentile(times, 0.95).toFixed(1)} ms (p95), ${percentile(times, 0.5).toFixed(1)} ms (median)`
    return [
      {
        what: `the last of ${watchers} watchers has a change, ${connections} connected`,
        figure: spread(delivered),
        aim: 'within 20 ms (p95)',
        bare: `a commit takes ${spread(committed)}`,
      },
    ]
  } finally {
    await server.close()
  }
}

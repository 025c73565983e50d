// Writes through the real rights, followers, log and live queries, in turns with the bare database.
import { where } from '@/core/database/documents'
import { dataPath, leadPath, personalNotesCollection } from '@/core/database/paths'
import { toQuery } from '@/core/database/query'
import { startTestServer, type TestServer } from '@server/testing/startTestServer'
import { bareDatabase } from './support/bareDatabase'
import { percentile } from './support/percentile'
import type { Figure } from './support/runAll'
import { pick, sampleLead, sentence } from './support/sampleLead'
import { watchLeads } from './support/watchLeads'

/**
 * With 50 advisers and 100 records each, the benchmark runs over 5000 leads and 5000 notes.
 */
const advisers = 50
const recordsOfEach = 100
const turnMs = 500
const rounds = 5

/**
 * Prepares one adviser with stored leads and notes, and leaves both lists open so that later
 * writes have live queries to feed. The remainder spreads 50 advisers over ten offices, five in
 * each: advisers 3, 13, 23, 33 and 43 share office3.
 */
async function addAdviser(server: TestServer, number: number) {
  const orgId = `office${number % 10}`
  const person = await server.addPerson(`adviser${number}`, { orgId })
  const lead = sampleLead(person, orgId)
  // The adviser's number keeps ids apart between advisers: adviser 3 owns 3-0 to 3-99. A lead and
  // a note share each id.
  const ids = Array.from({ length: recordsOfEach }, (_, n) => `${number}-${n}`)
  const note = { user: person.email, content: sentence(200) }
  await server.documents.batch((batch) => {
    for (const id of ids) {
      batch.set(leadPath(id), lead)
      batch.set(dataPath(personalNotesCollection, id), note)
    }
  })
  const { client } = await watchLeads(server, person)
  await client.open(toQuery(dataPath(personalNotesCollection), [where('user', '==', person.email)]))
  // The deliveries are sent, but reading them is the browsers' work, not this process's.
  client.socket.removeAllListeners('message')
  return { lead, note, ids, documents: await server.documentsOf(person) }
}

/**
 * Each writer starts its next write only after the last one has finished, so `writers` is also the
 * number of writes under way at once. All writers raise the same `count`.
 */
async function writesPerSecond(writers: number, write: () => Promise<unknown>): Promise<number> {
  const start = performance.now()
  let count = 0
  const writer = async () => {
    // The clock is checked before a write, not during it, so a write begun just in time is still
    // finished and counted.
    for (; performance.now() < start + turnMs; count++) await write()
  }
  await Promise.all(Array.from({ length: writers }, writer))
  // Dividing by the time really spent, not by `turnMs`, makes up for writes that run past the end:
  // 300 writes in 600 ms give 500 a second.
  return (count / (performance.now() - start)) * 1000
}

type Adviser = Awaited<ReturnType<typeof addAdviser>>
type Write = (adviser: Adviser, id: string, name: string) => Promise<unknown>

/**
 * Measures the same change made both ways and gives one figure for each number of writers. Each
 * write goes to a picked adviser and one of that adviser's own ids, with a new name.
 */
async function compare(what: string, people: Adviser[], ours: Write, bare: Write): Promise<Figure[]> {
  const rate = (writers: number, write: Write) =>
    writesPerSecond(writers, () => {
      const adviser = pick(people)
      return write(adviser, pick(adviser.ids), sentence(4))
    })
  // These rates are thrown away; they only get both ways running before anything counts.
  for (const warmUp of [ours, bare, ours]) await rate(20, warmUp)

  const figures: Figure[] = []
  for (const writers of [1, 10, 50]) {
    const rates = { ours: [] as number[], bare: [] as number[] }
    // The two ways take turns within each round, so a slow spell of the machine touches both and
    // distorts their ratio less.
    for (let round = 0; round < rounds; round++) {
      rates.ours.push(await rate(writers, ours))
      rates.bare.push(await rate(writers, bare))
    }
    // The middle of the five rounds is taken, so one odd round doesn't move the figure. With 600
    // against 1000 a second, the share is 0.60 of bare.
    const [own, plain] = [percentile(rates.ours, 0.5), percentile(rates.bare, 0.5)]
    figures.push({
      what: `${what}, ${writers} at once`,
      figure: `${Math.round(own)} a second, ${(own / plain).toFixed(2)} of bare`,
      aim: 'at least 0.50 of bare',
      bare: `${Math.round(plain)} a second`,
    })
  }
  return figures
}

export default async function measureWrites(): Promise<Figure[]> {
  const server = await startTestServer()
  try {
    const people = await Promise.all(Array.from({ length: advisers }, (_, n) => addAdviser(server, n)))
    const writeBare = await bareDatabase(server.pool)
    const notes = await compare(
      'changes to a note',
      people,
      ({ documents }, id, name) => documents.update(dataPath(personalNotesCollection, id), { name }),
      ({ note }, id, name) => writeBare([`note/${id}`], { ...note, name }),
    )
    // The bare side has to name both the lead and its index record, while the other side is given
    // the lead's path alone.
    const leads = await compare(
      'changes to a lead and its index record',
      people,
      ({ documents }, id, name) => documents.update(leadPath(id), { name }),
      ({ lead }, id, name) => writeBare([`lead/${id}`, `index/${id}`], { ...lead, name }),
    )
    return [...notes, ...leads]
  } finally {
    // Runs when a measurement throws as well, so a failed bench doesn't leave the server open.
    await server.close()
  }
}

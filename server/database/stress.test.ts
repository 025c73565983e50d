// Random writers, broken lines, reloads, refusals and changing rights against two servers on one database.
// Short by default; `STRESS_SECONDS=60` runs it longer.
import { expect, test, vi } from 'vitest'
import type { Constraint, Stored } from '@/core/database/documents'
import { errorCode } from '@/core/texts/userError'
import {
  anyOf,
  arrayUnion,
  increment,
  limitTo,
  listenDocument,
  orderBy,
  runBatch,
  runTransaction,
  setDocument,
  updateDocument,
  where,
  type Database,
  type ListDelivery,
} from '@/platform/database'
import { pause } from '@/platform/pause'
import { mayTouch, startCardServers, type Card, type CardServers, type Person } from '../../tests/support/cardServers'
import { FaultyLine } from '../../tests/support/faultyLine'
import { closeTab, openTab, watchList, type Watched } from '../../tests/support/nodeTabs'

const seconds = Number(process.env.STRESS_SECONDS ?? 6)
/**
 * The place in this list matters: `seed` lets even ones manage north and odd ones south, and the
 * test spares the first two from broken lines and reloads.
 */
const uids = ['u0', 'u1', 'u2', 'u3', 'u4', 'u5']
const offices = ['north', 'south']
/** Enough for a manager's whole list to come in blocks. */
const cardCount = 1200
/**
 * Transfers only move amounts between cards, so the sum over the seeded cards has to stay 1200 ×
 * 100 = 120,000.
 */
const startAmount = 100

/**
 * A whole number from 0 up to but not including the limit: `below(3)` gives 0, 1 or 2.
 */
const below = (limit: number) => Math.floor(Math.random() * limit)
/**
 * Gives undefined for an empty list, which `someCard` relies on.
 */
const pick = <T>(choices: readonly T[]) => choices[below(choices.length)]

type Cards = Stored<Card>[]
/**
 * Equal amounts go by id, also descending: of c1 and c2 with 100 each, c2 comes first. Without
 * this second key the order of ties, and with it the cut after twelve, would be left open.
 */
const byAmount = (a: Stored<Card>, b: Stored<Card>) => b.amount! - a.amount! || (a.id < b.id ? 1 : -1)

/** Each with its meaning in plain code, for cards that come sorted by id. */
const queries: [Constraint[], (cards: Cards) => Cards][] = [
  [[], (cards) => cards],
  [[where('office', '==', 'north')], (cards) => cards.filter((card) => card.office === 'north')],
  [[orderBy('amount', 'desc'), limitTo(12)], (cards) => cards.toSorted(byAmount).slice(0, 12)],
  [
    [anyOf(where('tags', 'array-contains', 'red'), where('amount', '<', startAmount)), orderBy('amount', 'desc')],
    (cards) => cards.filter((card) => card.tags?.includes('red') || card.amount! < startAmount).sort(byAmount),
  ],
]

/**
 * None of these touches `amount`, or the sum at the end would no longer hold. Changes of owner and
 * office move cards into and out of people's rights. The last one has to be refused: the test ends
 * by looking for cards that carry `forbidden`.
 */
const someChange = () =>
  pick([
    { note: String(Math.random()) },
    { tags: [pick(['red', 'green'])] },
    { office: pick(offices) },
    { owner: pick(uids) },
    { note: 'refused', forbidden: true },
  ])

/** Every write adds its number to a list and 1 to a count: a repeat shows in the count, a loss or a swap in the list. */
interface Journal {
  count: number
  numbers: number[]
}

/**
 * `writes` counts finished steps, not documents: three journal entries in one step add 1.
 * `refusals` also takes in steps that failed because the line was down.
 */
const tally = { writes: 0, transfers: 0, refusals: 0, breaks: 0, reloads: 0, changesOfRights: 0 }
/**
 * Faults are gathered instead of thrown, so that one of them does not stop the other tabs.
 */
const faults: string[] = []
/**
 * The one switch for every `repeat` loop; each still finishes its round and its pause.
 */
let isRunning = true

/**
 * One browser tab of one person. It alone writes the journal that bears its name, so what it was
 * told about its writes can be compared with what is stored. A reload replaces the database and
 * the lists, while the numbering and the acknowledged numbers go on.
 */
class Tab {
  db!: Database
  lists: Watched<Card>[] = []
  journal?: Stored<Journal> | null
  acknowledged: number[] = []
  /**
   * Must outlive a reload. If it began at 1 again, `arrayUnion` would drop the known numbers while
   * the count still grew, and that would look like a repeated write.
   */
  private lastNumber = 0

  constructor(
    readonly name: string,
    readonly uid: string,
    readonly line: FaultyLine,
  ) {
    this.load()
  }

  reload(): void {
    closeTab(this.db)
    this.load()
    tally.reloads++
  }

  async act(): Promise<void> {
    // The journal stands here twice, so it gets two steps in five.
    const step = pick([this.writeJournal, this.writeJournal, this.changeCards, this.comeOrGo, this.transfer])
    try {
      // The methods were picked without their object, so `this` has to be given back to them.
      await step.call(this)
      tally.writes++
    } catch (error) {
      // Rights that change, cards that vanish and lines that break make these codes normal here.
      // Any other error is a fault.
      const expected = ['permission-denied', 'not-found', 'aborted', 'unavailable', 'unauthenticated']
      if (expected.includes(errorCode(error))) tally.refusals++
      else faults.push(`${this.name}: ${String(error)}`)
    }
  }

  private load(): void {
    this.db = openTab(this.line.address, this.uid, `device of ${this.uid}`)
    // Each list gets a checker of its own at each load, since a new list reports its records as
    // added from nothing.
    this.lists = queries.map(([constraints]) => watchList(this.db, ['cards'], constraints, this.changesChecker()))
    listenDocument<Journal>(this.db, ['journals', this.name], ({ record }) => {
      this.journal = record
      // A write carried out twice raises the count again, but `arrayUnion` adds its number only
      // once: count 5 beside four numbers.
      if (record && record.count !== record.numbers.length) faults.push(`${this.name} showed a write twice`)
    })
  }

  /** A listener who follows only the changes must arrive at the same records. */
  private changesChecker(): (delivery: ListDelivery<Card>) => void {
    const followed = new Map<string, Stored<Card>>()
    return ({ records, changes }) => {
      for (const { kind, record } of changes) {
        // Wrong are both a known record that is added and an unknown one that is modified or
        // removed; in these cases the two sides are equal.
        if (followed.has(record.id) === (kind === 'added')) faults.push(`${this.name}: ${record.id} wrongly ${kind}`)
        if (kind === 'removed') followed.delete(record.id)
        else followed.set(record.id, record)
      }
      // Compared by identity: a record that no change mentions must stay the very same object in
      // the next delivery.
      const agree = followed.size === records.length && records.every((record) => followed.get(record.id) === record)
      if (!agree) faults.push(`${this.name}: changes and records disagree`)
    }
  }

  /**
   * Takes one of the first 20 seeded cards in one of the lists, so that tabs often meet on the
   * same card. The passing cards are left out, because transfers with them would alter the sum. If
   * the list shows nothing yet, any seeded card will do, even one this person may not touch.
   */
  private someCard(): string[] {
    const shown = pick(this.lists).last?.records.filter(({ id }) => id.startsWith('c')) ?? []
    return ['cards', pick(shown.slice(0, 20))?.id ?? `c${below(cardCount)}`]
  }

  private async writeJournal(): Promise<void> {
    const writeOne = async () => {
      // Taken before the first wait, so writes started together get numbers in the order they were
      // sent, such as 4, 5, 6.
      const number = ++this.lastNumber
      await updateDocument(this.db, ['journals', this.name], { count: increment(1), numbers: arrayUnion(number) })
      // Reached only on success. The end compares exactly these numbers with the stored ones, so a
      // write reported as failed must not have taken place.
      this.acknowledged.push(number)
    }
    await Promise.all(Array.from({ length: 1 + below(3) }, writeOne))
  }

  private changeCards(): Promise<void> {
    return runBatch(this.db, (batch) => {
      for (let left = 1 + below(3); left > 0; left--) batch.update(this.someCard(), someChange())
    })
  }

  /** Under few ids, so that deleted ones return. */
  private comeOrGo(): Promise<void> {
    const path = ['cards', `passing${below(15)}`]
    if (below(2)) return runBatch(this.db, (batch) => batch.delete(path))
    return setDocument(this.db, path, { owner: this.uid, office: pick(offices), amount: below(3 * startAmount) })
  }

  private async transfer(): Promise<void> {
    const [from, to] = [this.someCard(), this.someCard()]
    // Both updates would start from the same amount: 100 would become 93, then 107, and 7 would
    // come from nowhere.
    if (from[1] === to[1]) return
    await runTransaction(this.db, async (tx) => {
      const [giver, taker] = await Promise.all([tx.read<Card>(from), tx.read<Card>(to)])
      // From 100 and 100 it makes 93 and 107. The new amounts come from what was read, so a change
      // in between has to make the transaction fail or run again.
      tx.update(from, { amount: giver.amount! - 7 })
      tx.update(to, { amount: taker.amount! + 7 })
    })
    tally.transfers++
  }
}

async function repeat(longestPauseMs: number, work: () => unknown): Promise<void> {
  while (isRunning) {
    await work()
    await pause(below(longestPauseMs))
  }
}

async function breakLine(line: FaultyLine, ports: number[]): Promise<void> {
  line.set(pick(['down', 'deaf', 'silent'] as const))
  // Three times in four the break lasts under 300 ms, otherwise up to 1.5 seconds.
  await pause(below(below(4) ? 300 : 1500))
  // Set before the line is up again, so that the tab may come back to the other server and has to
  // go on there.
  line.serverPort = pick(ports)
  line.set('up')
  tally.breaks++
}

async function seed({ documents }: CardServers, tabNames: string[]): Promise<void> {
  await documents.batch((batch) => {
    for (const [n, uid] of uids.entries()) batch.set(['people', uid], { manages: offices[n % 2] })
    for (const name of tabNames) batch.set(['journals', name], { count: 0, numbers: [] })
    for (let n = 0; n < cardCount; n++) {
      batch.set(['cards', `c${n}`], { owner: pick(uids), office: offices[n % 2], amount: startAmount })
    }
  })
}

async function differences({ documents }: CardServers, tabs: Tab[]): Promise<string[]> {
  const cards = await documents.list<Card>(['cards'])
  const found: string[] = []
  // The list of names makes `JSON.stringify` write just these fields in this order, so neither the
  // order of keys nor other fields count as a difference.
  const text = (records: Cards = []) => JSON.stringify(records, ['id', 'owner', 'office', 'amount', 'note', 'tags'])
  for (const tab of tabs) {
    const person = (await documents.find<Person>(['people', tab.uid])) ?? {}
    const visible = cards.filter((card) => mayTouch(tab.uid, person, card))
    for (const [n, { last, error }] of tab.lists.entries()) {
      // A list still served from the cache or waiting for its own writes counts as different, so
      // the poll asks again.
      if (!last || last.fromCache || last.hasPendingWrites) found.push(`${tab.name}, list ${n}: ${error ?? 'waits'}`)
      else if (text(last.records) !== text(queries[n][1](visible))) found.push(`${tab.name}, list ${n}: differs`)
    }
    const journal = await documents.find<Journal>(['journals', tab.name])
    if (JSON.stringify(tab.journal?.numbers) !== JSON.stringify(journal?.numbers)) found.push(`${tab.name}: journal`)
  }
  return found
}

test(
  'every picture ends equal to a fresh query, and every write arrives once',
  { timeout: (seconds + 150) * 1000 },
  async ({ onTestFinished }) => {
    vi.spyOn(console, 'warn').mockImplementation(() => {})
    const servers = await startCardServers(2)
    const tabNames = uids.flatMap((uid) => [`${uid} left`, `${uid} right`])
    await seed(servers, tabNames)
    // Left tabs start on the first server and right ones on the second, so the two tabs of a
    // person see each other's writes across servers.
    const lines = await Promise.all(tabNames.map((_, n) => new FaultyLine(servers.ports[n % 2]).open()))
    const tabs = tabNames.map((name, n) => new Tab(name, name.split(' ')[0], lines[n]))
    onTestFinished(async () => {
      for (const { db } of tabs) closeTab(db)
      await Promise.all(lines.map((line) => line.close()))
      await servers.close()
    })

    // The first two people are left in peace, and the first keeps his rights: nothing heals a fault in their lists.
    const troubled = tabs.slice(4)
    const changeRights = async () => {
      // Null takes the office away altogether.
      await servers.documents.set(['people', pick(uids.slice(1))], { manages: pick([...offices, null]) })
      tally.changesOfRights++
    }
    setTimeout(() => (isRunning = false), seconds * 1000)
    await Promise.all([
      ...tabs.map((tab) => repeat(60, () => tab.act())),
      ...troubled.map((tab) => repeat(3000, () => breakLine(tab.line, servers.ports))),
      repeat(1000, () => pick(troubled).reload()),
      repeat(800, changeRights),
    ])
    console.log(tally)

    // Lists may still be catching up when the writers stop, so they have a minute to become equal.
    await expect.poll(() => differences(servers, tabs), { timeout: 60_000, interval: 500 }).toEqual([])
    expect([...new Set(faults)]).toEqual([])
    for (const tab of tabs) {
      const { count, numbers } = (await servers.documents.find<Journal>(['journals', tab.name]))!
      // Only the acknowledged numbers are sorted. The stored ones must already ascend, so two
      // writes that changed places fail here.
      expect({ count, numbers }).toEqual({ count: numbers.length, numbers: tab.acknowledged.toSorted((a, b) => a - b) })
    }
    const cards = (await servers.documents.list<Card>(['cards'])).filter(({ id }) => id.startsWith('c'))
    expect(cards.reduce((sum, card) => sum + card.amount!, 0)).toBe(cardCount * startAmount)
    expect(cards.filter((card) => card.forbidden)).toEqual([])
    // A run in which every step was refused would pass all the checks above.
    expect(tally.writes).toBeGreaterThan(0)
  },
)

/*
 * Checks how `SchemeWriter` delays, orders and settles its writes, against a store held in memory.
 * Each write there takes a second of fake time, so a test can stop in the middle of one by
 * advancing the clock. `stored`, `statuses` and `moves` gather what was written and reported, and
 * are set anew before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { Stored } from '@/core/database/documents'
import type { DrawioSave } from '@/core/records/diagrams'
import { longerTexts } from '@/core/limits/textLimits'
import { drawioAutosaveDelayMs, type SaveStatus, SchemeWriter } from './schemeWriter'

let stored: Record<string, Partial<DrawioSave>>
let statuses: SaveStatus[]
let isDown: boolean
/**
 * The changes last handed to the store, set before the wait, so that a test can look at a write
 * still on its way.
 */
let written: Partial<DrawioSave>
/** What the editor was told of other devices. */
let moves: string[]
/** How long a write takes. */
const writeMs = 1000

async function write(id: string, changes: Partial<DrawioSave>) {
  written = changes
  await new Promise((resolve) => setTimeout(resolve, writeMs))
  // Thrown after the wait, as a write that fails late would be, and before `stored` is touched.
  if (isDown) throw new Error('brak miejsca')
  // Merged into the record, so a change of the name alone keeps the drawing.
  stored[id] = { ...stored[id], ...changes }
}

const store = {
  async add(save: DrawioSave) {
    // Numbered by the records there are: the first one added to an empty store is 'new0'.
    const id = `new${Object.keys(stored).length}`
    await write(id, save)
    return id
  },
  change: write,
  rename: (id: string, name: string) => write(id, { name }),
  find: async (id: string) => (stored[id] ? ({ ...stored[id], id } as Stored<DrawioSave>) : null),
}

/**
 * Opens with version 1, which is what the versions passed to `hear` are measured against.
 */
const open = (id: string | null = null, name = '') =>
  new SchemeWriter(
    store,
    { id, name, xml: '', updatedAt: 1 },
    {
      onStatus: (status) => statuses.push(status),
      // Ordinary stores are left out; only a move to a second record is noted.
      onStored: ({ id: storedId }, isSecond) => isSecond && moves.push(`second ${storedId}`),
      onNews: ({ xml }) => moves.push(`news ${xml}`),
    },
  )

beforeEach(() => {
  vi.useFakeTimers()
  stored = {}
  statuses = []
  isDown = false
  moves = []
})
afterEach(() => vi.useRealTimers())

test('a burst of changes is written once, 1.5 seconds after the last', async () => {
  const writer = open('a', 'Proces')
  for (const xml of ['1', '2', '3']) {
    writer.take(xml, false)
    // One millisecond short of the delay, so each change must start the wait again. Otherwise '1'
    // or '2' would be written too.
    await vi.advanceTimersByTimeAsync(drawioAutosaveDelayMs - 1)
  }
  expect(statuses).toEqual(['saving', 'saving', 'saving'])
  // The missing millisecond starts the write, and the rest lets it end.
  await vi.advanceTimersByTimeAsync(1 + writeMs)
  expect(stored).toEqual({ a: expect.objectContaining({ name: 'Proces', xml: '3' }) })
  expect(statuses.at(-1)).toBe('saved')
})

test('what is left while its first write runs keeps its own record, and gets the name typed meanwhile', async () => {
  const left = open()
  left.take('left', true)
  left.rename('Obsługa szkody')
  // Called while the first write still runs, so it has to wait for that one and for the name that
  // follows it.
  const isFinished = left.finish()
  const next = open('b', 'Inny')
  next.take('next', true)
  await vi.advanceTimersByTimeAsync(3 * writeMs)
  await expect(isFinished).resolves.toBe(true)
  expect(stored).toMatchObject({ new0: { name: 'Obsługa szkody', xml: 'left' }, b: { name: 'Inny', xml: 'next' } })
})

test('a change during a write follows it', async () => {
  const writer = open('a')
  writer.take('1', true)
  writer.take('2', true)
  // The first write ends here and the second begins, hence '1' is stored while the status is still
  // saving.
  await vi.advanceTimersByTimeAsync(writeMs)
  expect(stored.a.xml).toBe('1')
  expect(statuses.at(-1)).toBe('saving')
  await vi.advanceTimersByTimeAsync(writeMs)
  expect(stored.a.xml).toBe('2')
})

// Both cases must end with `finish` giving false and nothing stored. The large drawing is one
// character over the limit.
test.each([
  ['a failed write', () => (isDown = true), 'x', 'error'],
  ['a drawing that is too large', () => {}, 'x'.repeat(longerTexts.scheme + 1), 'tooLarge'],
])('%s is not called stored', async (_what, spoil, xml, status) => {
  vi.spyOn(console, 'error').mockReturnValue()
  spoil()
  const writer = open('a')
  writer.take(xml, true)
  const isFinished = writer.finish()
  await vi.advanceTimersByTimeAsync(3 * writeMs)
  await expect(isFinished).resolves.toBe(false)
  expect(statuses.at(-1)).toBe(status)
  expect(stored).toEqual({})
})

test('a drawing of another device is taken over, unless something was drawn here: that goes on as a second scheme', async () => {
  const writer = open('a', 'Proces')
  const theirs = (updatedAt: number, xml: string) => ({ id: 'a', name: 'Proces', xml, updatedAt })
  // The same version as the opened one, so it is no news; version 5 on the next line is.
  await writer.hear(theirs(1, ''))
  await writer.hear(theirs(5, 'theirs'))
  expect(moves).toEqual(['news theirs'])

  // Not yet written, merely waiting for the delay. That is enough to keep version 9 from replacing
  // it.
  writer.take('mine', false)
  await writer.hear(theirs(9, 'newer'))
  expect(moves).toHaveLength(1)
  await vi.advanceTimersByTimeAsync(drawioAutosaveDelayMs)
  // The server keeps the newer drawing, and this one beside it.
  const { version, keepAs } = await vi.waitFor(() => written.over!)
  // The version that this drawing was built on, 5, and not the 9 heard of later; the difference is
  // what reveals the conflict.
  expect(version).toBe(5)
  // The test plays the server's part: it puts the drawing under `keepAs` while the write is still
  // running, where the writer then finds it.
  stored[keepAs] = { name: 'Proces (2)', xml: 'mine', updatedAt: Date.now() }
  await vi.advanceTimersByTimeAsync(writeMs)
  expect(moves[1]).toBe(`second ${keepAs}`)
  writer.take('mine too', true)
  await vi.advanceTimersByTimeAsync(writeMs)
  // Later drawings go to the second record and leave its new name as it is.
  expect(stored[keepAs]).toMatchObject({ name: 'Proces (2)', xml: 'mine too' })
})

/*
 * Checks how `StoredCopy` gives back a list it has written: a long one first in part through the
 * callback and then whole, a short one only whole. The import puts an IndexedDB in memory in place
 * of the browser's.
 */
import 'fake-indexeddb/auto'
import { expect, onTestFinished, test } from 'vitest'
import type { Row } from '@/core/database/wire'
import { newDocumentId } from './newDocumentId'
import { StoredCopy } from './StoredCopy'

const rowsOf = (version: number, length = 2000) => Array.from({ length }, (_, n): Row => [`r${n}`, version, { n }])
const markAt = (position: number) => ({ view: 'view', position })

/**
 * A new name for each copy keeps the tests from seeing each other's rows.
 */
async function openCopy(): Promise<StoredCopy> {
  const copy = new StoredCopy()
  await copy.open(newDocumentId())
  onTestFinished(() => copy.close())
  return copy
}

test('the top of a long list holds what has joined it since its blocks were written', async () => {
  const copy = await openCopy()
  const stamp = await copy.writeList('list', markAt(1), rowsOf(1))
  await copy.addChanges('list', stamp!, markAt(2), [['newest', 2, { n: -1 }]])

  let top: Row[] = []
  const list = await copy.readList('list', (rows) => (top = rows))
  expect(top.map(([id]) => id)).toEqual(expect.arrayContaining(['r0', 'newest']))
  // The 2000 written rows and the one that joined later.
  expect(list?.rows.size).toBe(2001)
})

test('a short list is never handed out in part', async () => {
  const copy = await openCopy()
  await copy.writeList('list', markAt(1), rowsOf(1, 200))
  const list = await copy.readList('list', () => expect.unreachable())
  expect(list?.rows.size).toBe(200)
})

test('a list that is written anew while it is being read comes whole in its new state', async () => {
  const copy = await openCopy()
  await copy.writeList('list', markAt(1), rowsOf(1))

  // The rewrite starts in the middle of the read. Any mixture would show as rows of version 1 or
  // as ids from r1500 on.
  const list = await copy.readList('list', () => void copy.writeList('list', markAt(2), rowsOf(2, 1500)))
  expect(list?.head.mark.position).toBe(2)
  expect([...list!.rows.values()]).toEqual(rowsOf(2, 1500))
})

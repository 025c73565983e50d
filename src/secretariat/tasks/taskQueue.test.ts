/*
 * Pins down the order of waiting tasks, the cut of finished ones and the answer of `holderOf`. The
 * tests work on plain objects, and `task` fills in defaults, so each case names only the fields it
 * is about.
 */
import { expect, test } from 'vitest'
import type { OfficeTask } from '@/core/records/secretariat'
import { finishedTasks, holderOf, waitingTasks } from './taskQueue'

const task = (id: string, fields: Partial<OfficeTask>) =>
  ({ id, status: 'open', priority: 'normal', dueDate: null, doneAt: null, ...fields }) as OfficeTask & { id: string }

test('urgent tasks come first, then by date, and those without one last', () => {
  const tasks = [
    task('none', {}),
    task('next week', { dueDate: '2030-01-08' }),
    task('tomorrow', { dueDate: '2030-01-02' }),
    task('urgent', { priority: 'urgent' }),
    task('done', { status: 'done' }),
  ]
  expect(waitingTasks(tasks).map(({ id }) => id)).toEqual(['urgent', 'tomorrow', 'next week', 'none'])
})

test('of finished tasks the ten newest stay', () => {
  // The padded day keeps text order equal to date order: unpadded, '2030-01-9' would sort after
  // '2030-01-12'. Ids 0 and 1, the two oldest of twelve, drop out.
  const tasks = Array.from({ length: 12 }, (_, day) =>
    task(String(day), { status: 'done', doneAt: `2030-01-${String(day + 1).padStart(2, '0')}` }),
  )
  expect(finishedTasks(tasks).map(({ id }) => Number(id))).toEqual([11, 10, 9, 8, 7, 6, 5, 4, 3, 2])
})

// `assistantUid` decides before `claimedBy` is looked at. 'taken' also shows that capitals in an
// address do not matter.
test.each([
  [{ assistantUid: 'ewa', claimedBy: null }, 'mine'],
  [{ assistantUid: 'ola', claimedBy: null }, 'absent'],
  [{ assistantUid: null, claimedBy: null }, 'free'],
  [{ assistantUid: null, claimedBy: 'ewa@biuro.pl' }, 'taken'],
  [{ assistantUid: null, claimedBy: 'iza@biuro.pl' }, 'absent'],
  [{ assistantUid: null, claimedBy: 'ola@biuro.pl' }, 'colleague'],
])('%o is %s', (fields, holder) => {
  expect(holderOf(fields, { uid: 'ewa', email: 'Ewa@biuro.pl', replaces: ['iza@biuro.pl'] })).toBe(holder)
})

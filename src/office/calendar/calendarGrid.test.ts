import { expect, test } from 'vitest'
import type { Absence } from '@/core/records/office'
import { calendarSlots, officeDays, slotOf } from './calendarGrid'

test.each([
  ['07:00', '07:00'],
  ['09:29', '09:00'],
  ['20:59', '20:30'],
  ['21:00', null],
  ['06:45', null],
  ['', null],
])('an entry at "%s" stands in the slot %s', (time, slot) => {
  expect(calendarSlots).toHaveLength(28)
  expect(slotOf(time)).toBe(slot)
})

const adviser = (name: string) => ({ bossUid: name, bossEmail: `${name}@x.pl`, bossName: name })
const away = (name: string) => ({ userEmail: `${name}@x.pl`, from: '2026-03-02', to: '2026-03-03' }) as Absence

test.each([
  ['nobody is shown', [], [away('ala')], false],
  ['one of two is away', [adviser('ala'), adviser('jan')], [away('ala')], false],
  ['all are away', [adviser('ala'), adviser('jan')], [away('ala'), away('jan')], true],
])('whether a day can be booked when %s', (_case, owners, absences, isClosed) => {
  expect(officeDays(['2026-03-03'], [], owners, absences)).toMatchObject([{ isClosed }])
})

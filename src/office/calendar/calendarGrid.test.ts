import { expect, test } from 'vitest'
import type { Absence } from '@/core/records/office'
import { collectOfficeCalendarEntries } from '@/secretariat/agendas'
import { calendarSlots, entriesWithoutHour, officeDays, officeSlots, slotOf } from './calendarGrid'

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

test('an entry fills its time, and a slot is free while somebody shown has time', () => {
  const day = '2026-03-04'
  const jan = adviser('jan')
  const noon = { id: 'n', od: '12:00', do: '13:00', dni: [], dataOd: day, dataDo: '', etykieta: '' }
  const ala = { ...adviser('ala'), blocks: [noon] }
  const entries = [
    { id: 'm', date: day, time: '08:00', endTime: '09:30', user: 'ala@x.pl' },
    { id: 't', date: '2026-03-03', endDate: '2026-03-05', user: 'szef@x.pl', participants: ['jan@x.pl'] },
  ]
  const freeFor = (...owners: (typeof ala)[]) => {
    const emails = owners.map(({ bossEmail }) => bossEmail)
    const [shown] = officeDays([day], collectOfficeCalendarEntries([], entries, emails, day, day), owners, [])
    return officeSlots(shown, owners).filter(({ isFree }) => isFree)
  }
  const taken = ['08:00', '08:30', '09:00', '12:00', '12:30']
  expect(freeFor(ala).map(({ time }) => time)).toEqual(calendarSlots.filter((time) => !taken.includes(time)))
  expect(freeFor({ ...jan, blocks: [] })).toEqual([])
  expect(freeFor(ala, { ...jan, blocks: [] }).every(({ free }) => free.length === 1 && free[0] === ala)).toBe(true)
})

test('a call for some time of the day leaves all slots free and is still shown', () => {
  const day = '2026-03-04'
  const ala = adviser('ala')
  const call = { id: 'c', date: day, user: ala.bossEmail }
  const training = { ...call, id: 't', endDate: day }
  const shownWith = (...planned: (typeof call)[]) =>
    officeDays([day], collectOfficeCalendarEntries([], planned, [ala.bossEmail], day, day), [ala], [])[0]
  expect(officeSlots(shownWith(call), [ala]).every(({ isFree }) => isFree)).toBe(true)
  expect(entriesWithoutHour(shownWith(call, training)).map(({ meeting }) => meeting)).toEqual([call])
})

/*
 * Compares the three readers of a time on the same texts, then checks how times are moved and how
 * durations are written. The expected durations are Polish, so the last test also needs Polish to
 * be the language in force.
 */
import { expect, test } from 'vitest'
import {
  addMinutesToTime,
  formatDurationPl,
  formatMinutesSeconds,
  parseTimeToMinutes,
  parsujGodzine,
  shiftEndTime,
  timeToMinutes,
} from './timeOfDay'

// Only the lenient reader takes "7:5", as 7 * 60 + 5 = 425, and "24:00", as 1440, which is already
// past the day's last minute.
test.each([
  [' 9:30 ', 570, 570, 570],
  ['00:00', 0, 0, 0],
  ['7:5', null, null, 425],
  ['24:00', null, null, 1440],
  ['rano', null, null, 0],
])('"%s" read strictly, as typed and leniently', (time, ...minutes) => {
  expect([parseTimeToMinutes(time), parsujGodzine(time), timeToMinutes(time)]).toEqual(minutes)
})

test('only the reader of typed times takes a dot', () => {
  expect([parseTimeToMinutes('9.30'), parsujGodzine('9.30')]).toEqual([null, 570])
})

test('added minutes stay within the day', () => {
  expect([addMinutesToTime('9:00', 30), addMinutesToTime('23:30', 45)]).toEqual(['09:30', '23:59'])
})

// From 08:00 to 21:00 is 13 hours, too long to be carried over midnight, so the moved end stops at
// 23:59. An end at 09:00 for a start at 10:00 would mean 23 hours: that is a slip and stays as
// typed.
test.each([
  ['10:00', '11:15', '11:00', '12:15'],
  ['10:00', '23:30', '11:00', '00:30'],
  ['22:00', '23:00', '01:00', '02:00'],
  ['22:00', '20:00', '01:00', '23:00'],
  ['08:00', '12:00', '21:00', '23:59'],
  ['10:00', '11:15', '09:00', '09:00'],
  ['10:00', '', '11:00', '11:00'],
  ['10:00', '11:15', undefined, ''],
])('moving the start from %s to "%s" turns the end %s into "%s"', (oldStart, newStart, end, shifted) => {
  expect(shiftEndTime(oldStart, newStart, end)).toBe(shifted)
})

test('durations', () => {
  expect([0, 45, 90, 120].map(formatDurationPl)).toEqual(['', '45 min', '1 godz. 30 min', '2 godz.'])
  // Seconds are rounded before they are split, so 59.6 becomes 1:00 and not 0:60.
  expect([formatMinutesSeconds(59.6), formatMinutesSeconds(75, { padMinutes: true })]).toEqual(['1:00', '01:15'])
})

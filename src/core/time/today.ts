// The three clocks that say which day it is: Warsaw's, UTC and the device's. A screen keeps to one of them.
import { msToIsoDay } from './days'
import { dateFormat } from '../texts/intlFormats'
import { type Moment, odczytajCzasMs } from './readTimes'
import { pad2 } from '../texts/textTools'

export function nowIso(now: Moment = Date.now()): string {
  return new Date(now).toISOString()
}

/** The same time of day, some days later on the device's calendar. */
export function addLocalDays(moment: Moment, days: number): Date {
  const date = new Date(moment)
  date.setDate(date.getDate() + days)
  return date
}

// Warsaw

const warsawDayFormat = dateFormat({ timeZone: 'Europe/Warsaw', year: 'numeric', month: '2-digit', day: '2-digit' })

/** Empty for a value that is no time. */
export function warsawDate(time: unknown): string {
  const ms = odczytajCzasMs(time)
  // Swedish writes its dates as YYYY-MM-DD.
  return ms === null ? '' : warsawDayFormat('sv-SE').format(ms)
}

export function warsawToday(now: Moment = Date.now()): string {
  return warsawDate(now)
}

export function warsawDateInDays(days: number, now: Moment = Date.now()): string {
  return warsawDate(addLocalDays(now, days))
}

/** What a form offers for something still to come: the day after it was begun, and once that has passed, tomorrow. */
export function dayAhead(begunAt: Moment, now: Moment = Date.now()): string {
  const day = warsawDateInDays(1, begunAt)
  return day < warsawToday(now) ? warsawDateInDays(1, now) : day
}

const warsawClockFormat = dateFormat({
  timeZone: 'Europe/Warsaw',
  hour: '2-digit',
  minute: '2-digit',
  hourCycle: 'h23',
})

/** "14:05" in every language: for rules. Screens show `formatTimeWarsaw`, which Greek writes with twelve hours. */
export function warsawClock(now: Moment = Date.now()): string {
  return warsawClockFormat().format(now)
}

// UTC

export function dzisIso(now: Moment = Date.now()): string {
  return msToIsoDay(Number(now))
}

export function isoDateInDays(days: number, now: Moment = Date.now()): string {
  return dzisIso(addLocalDays(now, days))
}

export function poczatekMiesiacaIso(now: Moment = Date.now()): string {
  return `${dzisIso(now).slice(0, 7)}-01`
}

// The device

export function localDateKey(moment: Moment = Date.now()): string {
  const date = new Date(moment)
  if (Number.isNaN(date.getTime())) return ''
  return `${String(date.getFullYear()).padStart(4, '0')}-${pad2(date.getMonth() + 1)}-${pad2(date.getDate())}`
}

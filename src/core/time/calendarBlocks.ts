// Times at which nobody from the office may invite a person. His own entries are not held back by them.
import { dniZakresu, isIsoDay, weekdayOfIso } from './days'
import { toLowerTrimmed } from '../contact/emails'
import { dataPL, weekdayName, weekdaysFromMonday } from './formatDates'
import { makeItemId } from '../database/ids'
import type { Moment } from './readTimes'
import { translate } from '../texts/text'
import { oczyscTekst } from '../texts/textTools'
import { takenOn, touch } from './takenTime'
import { minutesToTime, parsujGodzine } from './timeOfDay'

export interface BlokadaKalendarza {
  id: string
  od: string
  do: string
  /** Weekdays, 0 is Sunday. Empty for a block on given dates. */
  dni: number[]
  /** For a weekly block the dates bound its validity. */
  dataOd: string
  dataDo: string
  etykieta: string
  /** Missing counts as on. */
  aktywna?: boolean
}

/** One at a time, so that another device of the same person loses nothing. */
export interface BlockChange {
  removed?: BlokadaKalendarza
  added?: BlokadaKalendarza
}

export type BlockForm = Omit<BlokadaKalendarza, 'id'> & { id?: string }
type Blocks = readonly BlokadaKalendarza[] | null | undefined

export const maksBlokad = 20
export const blockLabelLimit = 60

export const presetyBlokad = {
  rano: { od: '08:00', do: '12:00' },
  popoludnie: { od: '12:00', do: '18:00' },
  caly: { od: '00:00', do: '23:59' },
} as const

export const domyslnaBlokada: BlockForm = {
  ...presetyBlokad.rano,
  dni: [1, 2, 3, 4, 5],
  dataOd: '',
  dataDo: '',
  etykieta: '',
}

export function isBlockOn(block: BlokadaKalendarza): boolean {
  return block.aktywna !== false
}

export function moznaDodacBlokade(blocks: Blocks): boolean {
  return (blocks?.length ?? 0) < maksBlokad
}

// Checking a form

const errorKeys = {
  bladFormatGodzin: 'blokadyKalendarza.bladFormatGodzin',
  bladKoniecPrzedPoczatkiem: 'blokadyKalendarza.bladKoniecPrzedPoczatkiem',
  bladBrakDni: 'blokadyKalendarza.bladBrakDni',
  bladDataKonca: 'blokadyKalendarza.bladDataKonca',
}

type BlockError = keyof typeof errorKeys
export type BlockCheck = { ok: true; blokada: BlokadaKalendarza } | { ok: false; kod: BlockError; blad: string }

function refuse(kod: BlockError): BlockCheck {
  return { ok: false, kod, blad: translate(errorKeys[kod]) }
}

export function sprawdzBlokade(form: Partial<BlockForm>, now: Moment = Date.now()): BlockCheck {
  const start = parsujGodzine(form.od)
  const end = parsujGodzine(form.do)
  if (start === null || end === null) return refuse('bladFormatGodzin')
  if (end <= start) return refuse('bladKoniecPrzedPoczatkiem')

  const dni = weekdaysFromMonday.filter((weekday) => form.dni?.includes(weekday)).sort((a, b) => a - b)
  const [dataOd, dataDo] = [form.dataOd, form.dataDo].map((day) => (isIsoDay(day) ? day : ''))
  if (dni.length === 0 && !dataOd) return refuse('bladBrakDni')
  if (dataDo && dataDo < dataOd) return refuse('bladDataKonca')

  const blokada = {
    id: form.id || `b${makeItemId(now)}`,
    od: minutesToTime(start),
    do: minutesToTime(end),
    dni,
    dataOd,
    dataDo,
    etykieta: oczyscTekst(form.etykieta).slice(0, blockLabelLimit),
    aktywna: form.aktywna !== false,
  }
  return { ok: true, blokada }
}

// Finding what is blocked

function coversDay({ dni, dataOd, dataDo }: BlokadaKalendarza, day: string, weekday: number): boolean {
  if (!dni?.length) return !!dataOd && day >= dataOd && day <= (dataDo || dataOd)
  return dni.includes(weekday) && (!dataOd || day >= dataOd) && (!dataDo || day <= dataDo)
}

/** The blocks in force on a day, the earliest first. */
export function blokadyDnia(blocks: Blocks, day: string): BlokadaKalendarza[] {
  const weekday = weekdayOfIso(day)
  if (!blocks || weekday === null) return []
  return blocks
    .filter((block) => isBlockOn(block) && coversDay(block, day, weekday))
    .sort((a, b) => (parsujGodzine(a.od) ?? 0) - (parsujGodzine(b.od) ?? 0))
}

/** The first block in the way of a meeting. A meeting without a time collides with any block of its day. */
export function blokadaWTerminie(
  blocks: Blocks,
  day: string,
  time?: string | null,
  endTime?: string | null,
): BlokadaKalendarza | null {
  const inForce = blokadyDnia(blocks, day)
  const meeting = takenOn(day, { date: day, time: time ?? '', endTime: endTime ?? '' })
  if (!meeting || parsujGodzine(time) === null) return inForce[0] ?? null
  const isInTheWay = (block: BlokadaKalendarza) =>
    touch(meeting, { start: parsujGodzine(block.od) ?? Infinity, end: parsujGodzine(block.do) ?? -Infinity })
  return inForce.find(isInTheWay) ?? null
}

export interface InvitationTerm {
  data: string
  dataKoniec?: string | null
  godzina?: string | null
  godzinaKoniec?: string | null
}

export interface BlockCollision {
  email: string
  name: string
  /** The first blocked day. */
  data: string
  blokada: BlokadaKalendarza
}

interface Invitation {
  uzytkownicy?: readonly { email: string; name?: string | null; kalendarzBlokady?: Blocks }[]
  emaile?: readonly string[]
  terminy?: readonly InvitationTerm[]
}

function firstBlockedDay(blocks: Blocks, terms: readonly InvitationTerm[]) {
  for (const term of terms) {
    const days = dniZakresu(term.data, term.dataKoniec)
    // A term of several days takes them whole.
    const time = days.length === 1 ? term.godzina : null
    for (const day of days) {
      const blokada = blokadaWTerminie(blocks, day, time, term.godzinaKoniec)
      if (blokada) return { data: day, blokada }
    }
  }
  return null
}

/** At most one collision for each invited person, in the order of `emaile`. */
export function znajdzKolizjeBlokad({ uzytkownicy = [], emaile = [], terminy = [] }: Invitation): BlockCollision[] {
  return [...new Set(emaile.map(toLowerTrimmed))].flatMap((email) => {
    const person = uzytkownicy.find((user) => toLowerTrimmed(user.email) === email)
    if (!person?.kalendarzBlokady?.length) return []
    const blocked = firstBlockedDay(person.kalendarzBlokady, terminy)
    return blocked ? [{ email: person.email, name: person.name || person.email, ...blocked }] : []
  })
}

// Describing

function since(text: string): string {
  return `${translate('blokadyKalendarza.opisOd')} ${text}`
}

function until(text: string): string {
  return `${translate('blokadyKalendarza.opisDo')} ${text}`
}

function describeDates({ dataOd, dataDo }: BlokadaKalendarza): string {
  return dataDo > dataOd ? `${dataPL(dataOd)} ${until(dataPL(dataDo))}` : dataPL(dataOd)
}

function describeWeekdays({ dni, dataOd, dataDo }: BlokadaKalendarza): string {
  const names = weekdaysFromMonday.filter((day) => dni.includes(day)).map((day) => weekdayName(day, 'short'))
  const days = names.length === 7 ? translate('blokadyKalendarza.opisCodziennie') : names.join(' ')
  const validity = [dataOd && since(dataPL(dataOd)), dataDo && until(dataPL(dataDo))].filter(Boolean).join(' ')
  return validity ? `${days} (${validity})` : days
}

/** One line, such as "Pn Wt Śr Cz Pt, 08:00 do 12:00". */
export function opisBlokady(block: BlokadaKalendarza | null | undefined): string {
  if (!block) return ''
  const isWholeDay = block.od === presetyBlokad.caly.od && block.do === presetyBlokad.caly.do
  const hours = isWholeDay ? translate('blokadyKalendarza.opisCalyDzien') : `${block.od} ${until(block.do)}`
  return `${block.dni?.length ? describeWeekdays(block) : describeDates(block)}, ${hours}`
}

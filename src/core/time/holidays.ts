// The public holidays that calendars show, for the country of each interface language.
import { consecutiveDays } from './days'
import type { LanguageCode } from '../texts/languages'
import { addLocalDays, localDateKey } from './today'

export interface Holiday {
  /** YYYY-MM-DD. */
  date: string
  /** In the country's own language. */
  name: string
}

const sunday = 0
const saturday = 6

/** The anonymous Gregorian computus; the letters are the ones it is published with. */
export function easterSunday(year: number): Date {
  const a = year % 19
  const b = Math.floor(year / 100)
  const c = year % 100
  const f = Math.floor((b + 8) / 25)
  const g = Math.floor((b - f + 1) / 3)
  const h = (19 * a + b - Math.floor(b / 4) - g + 15) % 30
  const l = (32 + 2 * (b % 4) + 2 * Math.floor(c / 4) - h - (c % 4)) % 7
  const m = Math.floor((a + 11 * h + 22 * l) / 451)
  return new Date(year, 2, 22 + h + l - 7 * m)
}

/** True until 2099. */
const julianCalendarLagDays = 13

export function orthodoxEasterSunday(year: number): Date {
  const d = (19 * (year % 19) + 15) % 30
  const e = (2 * (year % 4) + 4 * (year % 7) - d + 34) % 7
  return new Date(year, 2, 22 + d + e + julianCalendarLagDays)
}

/** January is 1. */
export function firstMondayOf(year: number, month: number): Date {
  const first = new Date(year, month - 1, 1)
  return addLocalDays(first, (8 - first.getDay()) % 7)
}

/** January is 1. */
export function lastMondayOf(year: number, month: number): Date {
  return addLocalDays(firstMondayOf(year, month + 1), -7)
}

export function nextMondayIfWeekend(date: Date): Date {
  if (date.getDay() === saturday) return addLocalDays(date, 2)
  return date.getDay() === sunday ? addLocalDays(date, 1) : date
}

type MovingDay = (year: number) => Date
/** A fixed day is written MM-DD. */
type HolidayRule = readonly [day: string | MovingDay, name: string, firstYear?: number]

function easter(offset: number): MovingDay {
  return (year) => addLocalDays(easterSunday(year), offset)
}

function orthodoxEaster(offset: number): MovingDay {
  return (year) => addLocalDays(orthodoxEasterSunday(year), offset)
}

function kingsDay(year: number): Date {
  const birthday = new Date(year, 3, 27)
  return birthday.getDay() === sunday ? addLocalDays(birthday, -1) : birthday
}

function britishChristmas(year: number): Date {
  return nextMondayIfWeekend(new Date(year, 11, 25))
}

function boxingDay(year: number): Date {
  return addLocalDays(britishChristmas(year), 1)
}

const holidayRulesByCountry: Record<LanguageCode, readonly HolidayRule[]> = {
  pl: [
    ['01-01', 'Nowy Rok'],
    ['01-06', 'Święto Trzech Króli'],
    [easter(0), 'Wielkanoc'],
    [easter(1), 'Poniedziałek Wielkanocny'],
    ['05-01', 'Święto Pracy'],
    ['05-03', 'Święto Konstytucji 3 Maja'],
    [easter(49), 'Zielone Świątki'],
    [easter(60), 'Boże Ciało'],
    ['08-15', 'Wniebowzięcie NMP'],
    ['11-01', 'Wszystkich Świętych'],
    ['11-11', 'Święto Niepodległości'],
    ['12-24', 'Wigilia Bożego Narodzenia', 2025],
    ['12-25', 'Boże Narodzenie (1. dzień)'],
    ['12-26', 'Boże Narodzenie (2. dzień)'],
  ],
  de: [
    ['01-01', 'Neujahr'],
    ['01-06', 'Heilige Drei Könige'],
    [easter(-2), 'Karfreitag'],
    [easter(0), 'Ostersonntag'],
    [easter(1), 'Ostermontag'],
    ['05-01', 'Tag der Arbeit'],
    [easter(39), 'Christi Himmelfahrt'],
    [easter(49), 'Pfingstsonntag'],
    [easter(50), 'Pfingstmontag'],
    ['10-03', 'Tag der Deutschen Einheit'],
    ['12-25', '1. Weihnachtstag'],
    ['12-26', '2. Weihnachtstag'],
  ],
  fr: [
    ['01-01', "Jour de l'An"],
    [easter(1), 'Lundi de Pâques'],
    ['05-01', 'Fête du Travail'],
    ['05-08', 'Victoire 1945'],
    [easter(39), 'Ascension'],
    [easter(50), 'Lundi de Pentecôte'],
    ['07-14', 'Fête Nationale'],
    ['08-15', 'Assomption'],
    ['11-01', 'Toussaint'],
    ['11-11', 'Armistice'],
    ['12-25', 'Noël'],
  ],
  nl: [
    ['01-01', 'Nieuwjaarsdag'],
    [easter(-2), 'Goede Vrijdag'],
    [easter(0), 'Eerste Paasdag'],
    [easter(1), 'Tweede Paasdag'],
    [kingsDay, 'Koningsdag'],
    ['05-05', 'Bevrijdingsdag'],
    [easter(39), 'Hemelvaartsdag'],
    [easter(49), 'Eerste Pinksterdag'],
    [easter(50), 'Tweede Pinksterdag'],
    ['12-25', 'Eerste Kerstdag'],
    ['12-26', 'Tweede Kerstdag'],
  ],
  it: [
    ['01-01', 'Capodanno'],
    ['01-06', 'Epifania'],
    [easter(0), 'Pasqua'],
    [easter(1), "Lunedì dell'Angelo"],
    ['04-25', 'Festa della Liberazione'],
    ['05-01', 'Festa dei Lavoratori'],
    ['06-02', 'Festa della Repubblica'],
    ['08-15', 'Ferragosto'],
    ['11-01', 'Ognissanti'],
    ['12-08', 'Immacolata Concezione'],
    ['12-25', 'Natale'],
    ['12-26', 'Santo Stefano'],
  ],
  es: [
    ['01-01', 'Año Nuevo'],
    ['01-06', 'Epifanía del Señor'],
    [easter(-2), 'Viernes Santo'],
    ['05-01', 'Fiesta del Trabajo'],
    ['08-15', 'Asunción de la Virgen'],
    ['10-12', 'Fiesta Nacional de España'],
    ['11-01', 'Todos los Santos'],
    ['12-06', 'Día de la Constitución'],
    ['12-08', 'Inmaculada Concepción'],
    ['12-25', 'Navidad'],
  ],
  cz: [
    ['01-01', 'Nový rok'],
    [easter(-2), 'Velký pátek'],
    [easter(1), 'Velikonoční pondělí'],
    ['05-01', 'Svátek práce'],
    ['05-08', 'Den vítězství'],
    ['07-05', 'Den Cyrila a Metoděje'],
    ['07-06', 'Den Jana Husa'],
    ['09-28', 'Den české státnosti'],
    ['10-28', 'Den vzniku Československa'],
    ['11-17', 'Den svobody a demokracie'],
    ['12-24', 'Štědrý den'],
    ['12-25', '1. svátek vánoční'],
    ['12-26', '2. svátek vánoční'],
  ],
  sk: [
    ['01-01', 'Deň vzniku SR / Nový rok'],
    ['01-06', 'Zjavenie Pána'],
    [easter(-2), 'Veľký piatok'],
    [easter(1), 'Veľkonočný pondelok'],
    ['05-01', 'Sviatok práce'],
    ['05-08', 'Deň víťazstva nad fašizmom'],
    ['07-05', 'Sviatok svätého Cyrila a Metoda'],
    ['08-29', 'Výročie SNP'],
    ['09-01', 'Deň Ústavy SR'],
    ['09-15', 'Sviatok Panny Márie Sedembolestnej'],
    ['11-01', 'Sviatok všetkých svätých'],
    ['11-17', 'Deň boja za slobodu a demokraciu'],
    ['12-24', 'Štedrý deň'],
    ['12-25', '1. sviatok vianočný'],
    ['12-26', '2. sviatok vianočný'],
  ],
  hu: [
    ['01-01', 'Újév'],
    ['03-15', 'Nemzeti ünnep (1848)'],
    [easter(0), 'Húsvét'],
    [easter(1), 'Húsvét hétfő'],
    ['05-01', 'A Munka Ünnepe'],
    [easter(49), 'Pünkösd'],
    [easter(50), 'Pünkösd hétfő'],
    ['08-20', 'Állami ünnep / Szent István-nap'],
    ['10-23', 'Nemzeti ünnep (1956)'],
    ['11-01', 'Mindenszentek'],
    ['12-25', 'Karácsony (1. nap)'],
    ['12-26', 'Karácsony (2. nap)'],
  ],
  ro: [
    ['01-01', 'Ziua de Anul Nou'],
    ['01-02', 'A doua zi din Anul Nou'],
    ['01-24', 'Unirea Principatelor Române'],
    [orthodoxEaster(-2), 'Vinerea Mare'],
    [orthodoxEaster(0), 'Paştele (Ziua 1)'],
    [orthodoxEaster(1), 'Paştele (Ziua 2)'],
    ['05-01', 'Ziua Muncii'],
    ['05-09', 'Ziua Europei'],
    [orthodoxEaster(39), 'Înălțarea Domnului'],
    [orthodoxEaster(49), 'Rusalii (Ziua 1)'],
    [orthodoxEaster(50), 'Rusalii (Ziua 2)'],
    ['06-01', 'Ziua Copilului'],
    ['08-15', 'Adormirea Maicii Domnului'],
    ['11-30', 'Sfântul Andrei'],
    ['12-01', 'Ziua Națională'],
    ['12-25', 'Crăciun (Ziua 1)'],
    ['12-26', 'Crăciun (Ziua 2)'],
  ],
  bg: [
    ['01-01', 'Нова Година'],
    ['03-03', 'Ден на Освобождението'],
    [orthodoxEaster(-2), 'Велики Петък'],
    [orthodoxEaster(-1), 'Велика Събота'],
    [orthodoxEaster(0), 'Великден'],
    [orthodoxEaster(1), 'Великден (2. ден)'],
    ['05-01', 'Ден на труда'],
    ['05-06', 'Гергьовден'],
    ['05-24', 'Ден на Кирил и Методий'],
    ['09-06', 'Ден на Съединението'],
    ['09-22', 'Ден на Независимостта'],
    ['12-24', 'Бъдни вечер'],
    ['12-25', 'Коледа (1. ден)'],
    ['12-26', 'Коледа (2. ден)'],
  ],
  el: [
    ['01-01', 'Πρωτοχρονιά'],
    ['01-06', 'Θεοφάνεια'],
    [orthodoxEaster(-48), 'Καθαρά Δευτέρα'],
    ['03-25', 'Εθνική Επέτειος / Ευαγγελισμός'],
    [orthodoxEaster(-2), 'Μεγάλη Παρασκευή'],
    [orthodoxEaster(0), 'Πάσχα'],
    [orthodoxEaster(1), 'Δευτέρα του Πάσχα'],
    ['05-01', 'Πρωτομαγιά'],
    [orthodoxEaster(50), 'Αγίου Πνεύματος'],
    ['08-15', 'Κοίμηση Θεοτόκου'],
    ['10-28', 'Επέτειος ΟΧΙ'],
    ['12-25', 'Χριστούγεννα'],
    ['12-26', 'Δεύτερη μέρα Χριστουγέννων'],
  ],
  tr: [
    ['01-01', 'Yılbaşı'],
    ['04-23', 'Ulusal Egemenlik ve Çocuk Bayramı'],
    ['05-01', 'Emek ve Dayanışma Günü'],
    ['05-19', "Atatürk'ü Anma, Gençlik ve Spor Bayramı"],
    ['07-15', 'Demokrasi ve Millî Birlik Günü'],
    ['08-30', 'Zafer Bayramı'],
    ['10-29', 'Cumhuriyet Bayramı'],
  ],
  en: [
    [(year) => nextMondayIfWeekend(new Date(year, 0, 1)), "New Year's Day"],
    [easter(-2), 'Good Friday'],
    [easter(1), 'Easter Monday'],
    [(year) => firstMondayOf(year, 5), 'Early May Bank Holiday'],
    [(year) => lastMondayOf(year, 5), 'Spring Bank Holiday'],
    [(year) => lastMondayOf(year, 8), 'Summer Bank Holiday'],
    [britishChristmas, 'Christmas Day'],
    [boxingDay, 'Boxing Day'],
  ],
}

/** The first day of each feast. They follow the moon and are announced, so they cannot be computed. */
const turkishReligiousHolidays: Record<number, { ramazan: string; kurban: string } | undefined> = {
  2025: { ramazan: '2025-03-30', kurban: '2025-06-06' },
  2026: { ramazan: '2026-03-20', kurban: '2026-05-27' },
  2027: { ramazan: '2027-03-10', kurban: '2027-05-17' },
  2028: { ramazan: '2028-02-29', kurban: '2028-05-06' },
}

function feastDays(feast: string, firstDay: string, length: number): Holiday[] {
  return consecutiveDays(firstDay, length).map((date, index) => ({ date, name: `${feast} (${index + 1}. Gün)` }))
}

function turkishFeasts(year: number): Holiday[] {
  const starts = turkishReligiousHolidays[year]
  if (!starts) return []
  return [...feastDays('Ramazan Bayramı', starts.ramazan, 3), ...feastDays('Kurban Bayramı', starts.kurban, 4)]
}

/** `country` is a language's code, where "en" stands for the United Kingdom. The list is not sorted by date. */
export function getPublicHolidays(country: string, year: number): Holiday[] {
  if (!Object.hasOwn(holidayRulesByCountry, country)) return []
  const holidays = holidayRulesByCountry[country as LanguageCode]
    .filter(([, , firstYear = year]) => year >= firstYear)
    .map(([day, name]) => ({
      date: typeof day === 'string' ? `${year}-${day}` : localDateKey(day(year)),
      name,
    }))
  return country === 'tr' ? [...holidays, ...turkishFeasts(year)] : holidays
}

const holidaysByYear = new Map<string, Holiday[]>()

/** What the country celebrates on the day. A calendar asks for each of its cells. */
export function holidayOn(day: string, country: string): string | undefined {
  const year = day.slice(0, 4)
  const key = `${country} ${year}`
  const holidays = holidaysByYear.get(key) ?? getPublicHolidays(country, Number(year))
  holidaysByYear.set(key, holidays)
  return holidays.find(({ date }) => date === day)?.name
}

// What needs a manager's attention, worded and in order of weight.
import { kwotaZl } from '@/core/amounts/formatAmounts'
import { nazwaLubEmail } from '@/core/people/people'
import { czyRolaMenadzera } from '@/core/people/roles'
import type { LeftBehind, PodsumowanieTygodnia, Rozmowa1na1, UprawnieniaAgenta } from '@/core/records/team'
import { section } from '@/core/texts/text'
import { oczyscTekst, polishPlural } from '@/core/texts/textTools'
import { msPerDay } from '@/core/time/days'
import { tydzienPodsumowania } from '@/core/time/periods'
import { odczytajCzasMs } from '@/core/time/readTimes'
import { procentZaokraglony } from '../statistics'
import { alertyUprawnien, godzinySzkolen, nieobecnoscW } from './alertyUprawnien'
import type { WynikOsoby } from './personResults'
import type { SumaZespolu, WynikiZespolu } from './teamResults'

const text = section('sek.zespol')

export type WagaSygnalu = 'wysoka' | 'srednia' | 'niska'

export const kolejnoscWag: Readonly<Record<WagaSygnalu, number>> = { wysoka: 0, srednia: 1, niska: 2 }

export type TypSygnalu =
  | 'odejscie'
  | 'dokument'
  | 'szkolenia'
  | 'sprzedaz'
  | 'odnowienia'
  | 'kontakt'
  | 'cel'
  | 'uspieni'
  | 'podsumowanie'
  | 'rozmowa'
  | 'kandydat'

export interface SygnalMenadzera {
  waga: WagaSygnalu
  typ: TypSygnalu
  /** The uid of the person it is about. */
  kto?: string
  kandydat?: string
  /** Of a signal about several people: the tab that tells more. */
  zakladka?: 'cele'
  /** Of one about clients without an adviser. */
  bezDoradcy?: true
  tytul: string
  opis: string
  akcja: string
}

export interface KandydatBiura {
  id: string
  imie?: string
  nazwisko?: string
  etap?: string
  utworzono?: string
}

type Talk = Pick<Rozmowa1na1, 'agentUid' | 'status' | 'termin'>
type Summary = Pick<PodsumowanieTygodnia, 'agentUid' | 'tydzien'>

interface OfficeRecords {
  wynik: WynikiZespolu | null | undefined
  kandydaci?: readonly KandydatBiura[]
  teraz?: number
  /** By the agent's uid. */
  uprawnienia?: Readonly<Record<string, UprawnieniaAgenta | undefined>>
  podsumowania?: readonly Summary[]
  rozmowy?: readonly Talk[]
  /** What people who are switched off have left, by their uid. */
  zostawione?: Readonly<Record<string, LeftBehind | undefined>>
}

/** They stay when the adviser himself is switched off. */
const clientMatters: readonly TypSygnalu[] = ['odnowienia', 'kontakt', 'uspieni']

const yearlyTrainingHours = 15
const september = 8
const talkDueDays = 42

export function ostatniaRozmowa1na1(talks: readonly Talk[], agentUid: string): number | null {
  const held = talks
    .filter((talk) => talk.agentUid === agentUid && talk.status === 'odbyta')
    .map(({ termin }) => odczytajCzasMs(termin) ?? -Infinity)
  const last = Math.max(-Infinity, ...held)
  return Number.isFinite(last) ? last : null
}

export function sygnalyMenadzera({
  wynik,
  kandydaci = [],
  teraz = Date.now(),
  uprawnienia = {},
  podsumowania = [],
  rozmowy = [],
  zostawione = {},
}: OfficeRecords): SygnalMenadzera[] {
  if (!wynik) return []
  const signals: SygnalMenadzera[] = []
  const week = tydzienPodsumowania(teraz)
  const withoutSummary: WynikOsoby[] = []
  const withoutTalk: { osoba: WynikOsoby; last: number | null }[] = []

  for (const person of wynik.lista) {
    const { osoba } = person
    if (osoba.isBlocked) {
      const ofClients = workSignals(person, wynik, 0).filter(({ typ }) => clientMatters.includes(typ))
      signals.push(...leaverSignal(person, zostawione[osoba.id]), ...ofClients)
      continue
    }
    const licences = uprawnienia[osoba.id]
    signals.push(...licenceSignals(person, licences, teraz))
    if (nieobecnoscW(licences, teraz)) continue

    const accountDays = (teraz - (odczytajCzasMs(osoba.createdAt) ?? -Infinity)) / msPerDay
    signals.push(...trainingSignal(person, licences, teraz))
    if (!czyRolaMenadzera(osoba)) {
      const hasSummary = podsumowania.some(({ agentUid, tydzien }) => agentUid === osoba.id && tydzien === week)
      if (!hasSummary && accountDays > 14) withoutSummary.push(person)
      const last = ostatniaRozmowa1na1(rozmowy, osoba.id)
      const isDue = last === null || last < teraz - talkDueDays * msPerDay
      if (isDue && accountDays > 30 && !hasPlannedTalk(rozmowy, osoba.id, teraz)) {
        withoutTalk.push({ osoba: person, last })
      }
    }
    signals.push(...workSignals(person, wynik, accountDays))
  }

  signals.push(
    ...withoutAdviserSignal(wynik),
    ...summarySignal(withoutSummary, week),
    ...talkSignal(withoutTalk, teraz),
    ...kandydaci.flatMap((candidate) => candidateSignal(candidate, teraz)),
  )
  return signals.sort((one, other) => kolejnoscWag[one.waga] - kolejnoscWag[other.waga])
}

function hasPlannedTalk(talks: readonly Talk[], agentUid: string, teraz: number): boolean {
  return talks.some(
    (talk) =>
      talk.agentUid === agentUid &&
      talk.status === 'zaplanowana' &&
      (odczytajCzasMs(talk.termin) ?? -Infinity) >= teraz - msPerDay,
  )
}

/** Until the last of his clients has a new adviser. */
function leaverSignal({ osoba }: WynikOsoby, left: LeftBehind | undefined): SygnalMenadzera[] {
  if (!left?.klienci) return []
  return [
    {
      waga: 'wysoka',
      typ: 'odejscie',
      kto: osoba.id,
      tytul: text('odejscieTytul', { imie: nazwaLubEmail(osoba), n: left.klienci }),
      opis: text('odejscieOpis', { spotkania: left.spotkania, terminy: left.terminy }),
      akcja: text('akcjaOtworzKarte'),
    },
  ]
}

const shownLeavers = 5

function withoutAdviserSignal({ bezDoradcy, nadalU }: WynikiZespolu): SygnalMenadzera[] {
  if (bezDoradcy === 0) return []
  const others = Object.entries(nadalU).toSorted(([, one], [, other]) => other - one)
  const osoby = others.slice(0, shownLeavers).map(([email, n]) => `${email} (${n})`)
  return [
    {
      waga: 'wysoka',
      typ: 'odejscie',
      bezDoradcy: true,
      tytul: text('bezDoradcyTytul', { n: bezDoradcy }),
      opis: [text('bezDoradcyOpis'), osoby.length > 0 && text('bezDoradcyU', { osoby: osoby.join(', ') })]
        .filter(Boolean)
        .join(' '),
      akcja: text('akcjaPokazKlientow'),
    },
  ]
}

function licenceSignals(
  { osoba }: WynikOsoby,
  licences: UprawnieniaAgenta | undefined,
  teraz: number,
): SygnalMenadzera[] {
  return alertyUprawnien(licences, teraz).map(({ dni, tytul, opis }) => ({
    waga: dni < 0 ? 'wysoka' : 'srednia',
    typ: 'dokument',
    kto: osoba.id,
    tytul: text('zImieniem', { imie: nazwaLubEmail(osoba), tekst: tytul }),
    opis,
    akcja: text('akcjaUprawnienia'),
  }))
}

/** In the last months of the year, when the hours that the law demands are running out of time. */
function trainingSignal(
  { osoba }: WynikOsoby,
  licences: UprawnieniaAgenta | undefined,
  teraz: number,
): SygnalMenadzera[] {
  const today = new Date(teraz)
  const godz = godzinySzkolen(licences, today.getFullYear())
  if (!licences || godz >= yearlyTrainingHours || today.getMonth() < september) return []
  return [
    {
      waga: 'niska',
      typ: 'szkolenia',
      kto: osoba.id,
      tytul: text('szkoleniaTytul', { imie: nazwaLubEmail(osoba), godz }),
      opis: text('szkoleniaOpis'),
      akcja: text('akcjaUprawnienia'),
    },
  ]
}

function workSignals(person: WynikOsoby, { razem, biezacy }: WynikiZespolu, accountDays: number): SygnalMenadzera[] {
  const { osoba, dniBezSprzedazy, odnBezKontaktu, czekaNaKontakt, bezKontaktu30, cel, prognoza, skladka } = person
  const imie = nazwaLubEmail(osoba)
  const signals: SygnalMenadzera[] = []
  const add = (waga: WagaSygnalu, typ: TypSygnalu, tytul: string, opis: string, akcja = text('akcjaOtworzKarte')) =>
    signals.push({ waga, typ, kto: osoba.id, tytul, opis, akcja })

  if (person.klienci > 0 && dniBezSprzedazy !== null && dniBezSprzedazy >= 14) {
    add(
      dniBezSprzedazy >= 30 ? 'wysoka' : 'srednia',
      'sprzedaz',
      text('dniBezSprzedazy', { imie, n: dniBezSprzedazy }),
      text('dniBezSprzedazyOpis', {
        tel: person.telefony,
        telSr: razem.srednia.telefony,
        spot: person.spotkania,
        spotSr: razem.srednia.spotkania,
      }),
    )
  }
  if (person.klienci > 0 && dniBezSprzedazy === null && accountDays > 30) {
    add('srednia', 'sprzedaz', text('bezSprzedazy', { imie }), text('bezSprzedazyOpis', { n: person.klienci }))
  }
  if (odnBezKontaktu > 0) {
    const neglected = person.odnowienia.filter(({ bezKontaktu }) => bezKontaktu)
    const premium = neglected.reduce((sum, renewal) => sum + renewal.skladka, 0)
    add(
      odnBezKontaktu >= 3 ? 'wysoka' : 'srednia',
      'odnowienia',
      text(odnBezKontaktu === 1 ? 'odnowieniaJedna' : 'odnowieniaWiele', { imie, n: odnBezKontaktu }),
      premium > 0 ? text('odnowieniaOpisKwota', { kwota: kwotaZl(premium) }) : text('odnowieniaOpis'),
      text('akcjaZobaczPolisy'),
    )
  }
  if (czekaNaKontakt >= 5) {
    add(
      czekaNaKontakt >= 10 ? 'wysoka' : 'srednia',
      'kontakt',
      text('czekaNaKontakt', { imie, n: czekaNaKontakt }),
      text('czekaNaKontaktOpis'),
    )
  }
  const isPaceKnown = biezacy && (razem.prognoza.minioneDni ?? 0) >= 5
  if (isPaceKnown && cel && skladka < cel && prognoza < 0.75 * cel) {
    add(
      'srednia',
      'cel',
      text('prognozaCelu', { imie, p: procentZaokraglony(prognoza, cel) }),
      text('prognozaCeluOpis', { prognoza: kwotaZl(prognoza), cel: kwotaZl(cel) }),
    )
  }
  if (bezKontaktu30 >= 10) {
    add('niska', 'uspieni', text('uspieni', { imie, n: bezKontaktu30 }), text('uspieniOpis'))
  }
  return signals
}

function peopleWord(count: number): string {
  return polishPlural(count, text('osoba'), text('osoby'), text('osob'))
}

function namesOf(people: readonly WynikOsoby[]): string {
  return `${people.map(({ osoba }) => nazwaLubEmail(osoba)).join(', ')}.`
}

function summarySignal(people: readonly WynikOsoby[], week: string): SygnalMenadzera[] {
  if (people.length === 0) return []
  const n = people.length
  return [
    {
      waga: 'niska',
      typ: 'podsumowanie',
      zakladka: 'cele',
      tytul: text('bezPodsumowania', { n, osob: peopleWord(n), tydzien: week.slice(-2) }),
      opis: namesOf(people),
      akcja: text('akcjaPodsumowania'),
    },
  ]
}

function talkSignal(people: readonly { osoba: WynikOsoby; last: number | null }[], teraz: number): SygnalMenadzera[] {
  if (people.length === 0) return []
  const base = { waga: 'niska', typ: 'rozmowa' } as const
  if (people.length > 1) {
    const n = people.length
    return [
      {
        ...base,
        zakladka: 'cele',
        tytul: text('bezRozmowyWiele', { n, osob: peopleWord(n) }),
        opis: `${namesOf(people.map(({ osoba }) => osoba))} ${text('dobraPraktyka')}`,
        akcja: text('akcjaRozmowy'),
      },
    ]
  }
  const [{ osoba, last }] = people
  const imie = nazwaLubEmail(osoba.osoba)
  return [
    {
      ...base,
      kto: osoba.osoba.id,
      tytul:
        last === null
          ? text('jeszczeBezRozmowy', { imie })
          : text('bezRozmowyOd', { imie, n: Math.floor((teraz - last) / msPerDay) }),
      opis: text('dobraPraktyka'),
      akcja: text('akcjaUmowRozmowe'),
    },
  ]
}

function candidateSignal({ id, imie, nazwisko, etap, utworzono }: KandydatBiura, teraz: number): SygnalMenadzera[] {
  const n = Math.floor((teraz - (odczytajCzasMs(utworzono) ?? teraz)) / msPerDay)
  if (etap !== 'nowy' || n < 2) return []
  return [
    {
      waga: n >= 3 ? 'wysoka' : 'srednia',
      typ: 'kandydat',
      kandydat: id,
      tytul: oczyscTekst(text('kandydatCzeka', { kto: `${imie ?? ''} ${nazwisko ?? ''}`, n })),
      opis: text('kandydatCzekaOpis'),
      akcja: text('akcjaOtworzKandydata'),
    },
  ]
}

const agendaLength = 8
const quotedLength = 160

/** What to speak about with one agent. */
export function agendaRozmowy1na1({
  w,
  sygnaly = [],
  podsumowanie,
  razem,
}: {
  w: WynikOsoby
  sygnaly?: readonly SygnalMenadzera[]
  podsumowanie?: Pick<PodsumowanieTygodnia, 'blokuje' | 'potrzebuje'> | null
  razem?: SumaZespolu | null
}): string[] {
  const points = sygnaly
    .filter(({ kto, typ }) => kto === w.osoba.id && typ !== 'rozmowa' && typ !== 'podsumowanie')
    .map(({ tytul }) => tytul.replace(/^[^:]*:\s*/, ''))
  const blocks = podsumowanie?.blokuje?.trim().slice(0, quotedLength)
  const needs = podsumowanie?.potrzebuje?.trim().slice(0, quotedLength)
  const sr = razem?.srednia.telefony ?? 0

  if (blocks) points.push(text('agendaBlokuje', { tekst: blocks }))
  if (needs) points.push(text('agendaPotrzebuje', { tekst: needs }))
  if (w.telefony < 0.7 * sr) points.push(text('agendaAktywnosc', { n: w.telefony, sr }))
  if (w.cel) points.push(text('agendaCel', { p: procentZaokraglony(w.skladka, w.cel) }))
  points.push(text('agendaPlan'))
  return [...new Set(points)].slice(0, agendaLength)
}

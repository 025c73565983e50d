// What the agent says of an event, in words and by the controls.
import type { Lead } from '@/core/records/lead'
import { isGroupClient, osobyKlienta } from '@/core/policies/policies'
import { translateInto } from '@/core/texts/text'
import { warsawToday } from '@/core/time/today'
import { rozpoznajZdarzenie } from '@/terms/detector/rozpoznajZdarzenie'
import { type RodzajZdarzenia, rodzajeZdarzen, type ZdarzenieKlienta } from '@/terms/detector/zdarzenie'
import { nazwyRodzajow } from './eventWording'

/** Days are typed, so they are texts here. */
type Said = Omit<ZdarzenieKlienta, 'dni' | 'dniOIOM'> & { dni: string; dniOIOM: string }

export interface OpisZdarzenia extends Said {
  /** Set with a control: a description no longer changes these. */
  ustawione: readonly (keyof Said)[]
}

export function nowyOpisZdarzenia(lead: Lead): OpisZdarzenia {
  const people = osobyKlienta(lead)
  // A company is insured through its people.
  const first = people.find(({ klucz }) => klucz !== 'klient' || !isGroupClient(lead)) ?? people[0]
  return {
    opis: '',
    data: warsawToday(),
    osoba: first?.imie ?? '',
    rodzaje: [],
    przyczyna: '',
    relacja: 'ubezpieczony',
    dni: '',
    dniOIOM: '',
    procentUszczerbku: '',
    ustawione: [],
  }
}

export function ustaw(event: OpisZdarzenia, change: Partial<Said>): OpisZdarzenia {
  const fields = Object.keys(change) as (keyof Said)[]
  return { ...event, ...change, ustawione: [...new Set([...event.ustawione, ...fields])] }
}

export function opisz(event: OpisZdarzenia, opis: string): OpisZdarzenia {
  const { dni, dniOIOM, ...rest } = rozpoznajZdarzenie(opis)
  // Nothing stays of what earlier words had said, but the kinds.
  const recognised: Partial<Said> = {
    przyczyna: '',
    relacja: 'ubezpieczony',
    ...rest,
    dni: dni ? String(dni) : '',
    dniOIOM: dniOIOM ? String(dniOIOM) : '',
  }
  const free = Object.entries(recognised).filter(([field]) => !event.ustawione.includes(field as keyof Said))
  return { ...event, ...Object.fromEntries(free), opis }
}

export function zdarzenieZOpisu(event: OpisZdarzenia): ZdarzenieKlienta {
  return { ...event, dni: Number(event.dni) || null, dniOIOM: Number(event.dniOIOM) || null }
}

/** In Polish, as the insurer and the portfolio have it. */
export function nazwaZdarzenia(kinds: readonly RodzajZdarzenia[]): string {
  return rodzajeZdarzen
    .filter((kind) => kinds.includes(kind))
    .map((kind) => translateInto('pl', nazwyRodzajow[kind]))
    .join(', ')
}

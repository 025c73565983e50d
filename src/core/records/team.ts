// What a manager keeps about the people of his office.

interface AboutAgent {
  orgId: string
  agentUid: string
}

/** By whom and when a record was last written. */
interface Written {
  ustawil?: string
  zaktualizowano?: string
}

/** A row of a list that several managers may change. Older ones have no id. */
interface ListRow {
  id?: string
}

/** An insurer's permission to sell for it. */
export interface Pelnomocnictwo extends ListRow {
  towarzystwo: string
  do: string
}

export interface Szkolenie extends ListRow {
  nazwa: string
  data: string
  godziny: number
}

export interface Nieobecnosc extends ListRow {
  od: string
  do: string
  powod: string
  zastepstwo: string
}

/** An agent's licences, under his uid. Dates are texts, as typed. */
export interface UprawnieniaAgenta extends AboutAgent, Written {
  /** Once his account is deleted. */
  agentName?: string
  rejestrNumer?: string
  rejestrSprawdzono?: string
  /** The last day of his liability insurance. */
  ocDo?: string
  pelnomocnictwa?: Pelnomocnictwo[]
  szkolenia?: Szkolenie[]
  nieobecnosci?: Nieobecnosc[]
}

export interface PunktRozmowy extends ListRow {
  tekst: string
  zrobione: boolean
}

export interface Rozmowa1na1 extends AboutAgent, Written {
  termin: string
  status: 'zaplanowana' | 'odbyta' | 'odwolana'
  agenda?: PunktRozmowy[]
  ustalenia?: PunktRozmowy[]
  notatka?: string
  utworzyl?: string
  utworzono?: string
}

/** How a week went, from hard to great. */
export type Nastroj = 1 | 2 | 3 | 4 | 5

/** What an agent writes about his week, under `<uid>_<week>`; the manager answers on it. */
export interface PodsumowanieTygodnia extends AboutAgent {
  /** Such as "2026-W05". */
  tydzien: string
  nastroj?: Nastroj
  blokuje?: string
  potrzebuje?: string
  odpowiedz?: { tekst: string; kto: string; kiedy: string }
  doRozmowy?: boolean
}

export interface NotatkaMenadzera extends AboutAgent, Written {
  tekst?: string
}

export interface Pochwala extends AboutAgent {
  tekst: string
  od: string
  odImie: string
  utworzono: string
  przeczytana: boolean
}

/** The clients of an agent whose account is switched off, and what is still to come with them. */
export interface LeftBehind {
  klienci: number
  spotkania: number
  terminy: number
  /** Letters that wait for their day, and then don't go. */
  listy: number
  /** Colleagues' clients whom he is looking after. */
  wypozyczeni: number
}

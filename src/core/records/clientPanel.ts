// The portal in which clients see their policies lies outside of this system. These are the records that both share.

export const statusyProsby = ['nowa', 'zobaczona', 'w_przygotowaniu', 'gotowa', 'zalatwiona'] as const
export type StatusProsby = (typeof statusyProsby)[number]
export type TypProsby = 'szkoda' | 'kontakt' | 'spotkanie' | 'zdarzenie' | 'ocena' | 'potrzeba' | 'pytanie'
export type PoraProsby = 'rano' | 'poludnie' | 'popoludnie' | 'dowolnie'
export type StatusPanelu = 'brak' | 'zaproszony' | 'aktywny' | 'wstrzymany'

/** What a client has asked for in his portal. */
export interface TrescProsby {
  typ: TypProsby
  /** The need, or the question. */
  nazwa?: string
  temat?: { nazwa: string }
  /** What he filled in, by the fields' labels. */
  pola?: Record<string, string>
  tekst?: string
  pora?: PoraProsby
  polisa?: { towarzystwo?: string; numer?: string }
  termin?: string
  status: StatusProsby
  prowadzi?: { uid?: string; imie: string } | null
  kiedy: string
}

export interface ProsbaKlienta extends TrescProsby {
  id: string
  leadId: string
  klient: { nazwa: string; telefon: string; agentEmail: string }
  /** Whoever was handed the request works on it without the client's card. */
  bezKarty?: true
  /** Whoever stands in for a while hands nothing on. */
  bezPrzekazania?: true
}

/** A policy that the client entered in his portal. */
export interface PolisaZPanelu {
  id: string
  towarzystwo?: string
  produkt?: string
  numer?: string
  rodzaj?: string
  od?: string
  do?: string
  skladka?: number | null
  czestotliwosc?: string
  suma?: number | null
  osoby?: string[]
}

export interface DostepPanelu {
  status: StatusPanelu
  ostatnioAt?: string
  zaproszenieWygasa?: string
  /** The card has another number than the one that was invited. */
  numerZmieniony?: boolean
}

export interface StanPaneluKlienta {
  dostep?: DostepPanelu
  maTelefon?: boolean
  prosby?: ProsbaKlienta[]
  polisyWlasne?: PolisaZPanelu[]
}

/** Exactly what the portal gets to show. */
export interface WidokPaneluKlienta {
  pilne: { typ: 'zgloszenie' | 'koniec' | 'rata'; polisa: string; data: string; kwota?: number }[]
  polisy: {
    klucz: string
    towarzystwo: string
    produkt: string
    zrodlo: 'portfel' | 'klient'
    numer: string
    od: string
    do: string
    suma?: number
    skladka?: number
    osoby: { imie: string }[]
    umowy: { nazwa: string; suma?: number; stawka?: number }[]
  }[]
  zgloszenia: { polisa: string; osoba: string; rodzaj: string; data: string; status: string; kwota?: number }[]
}

export interface KandydatDoPanelu {
  leadId: string
  nazwa: string
  telefon: string
  polis: number
  status: '' | 'zaproszony' | 'wstrzymany'
}

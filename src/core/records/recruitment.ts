import type { StanZaproszenia } from './agentRequest'

export type EtapRekrutacji = 'nowy' | 'kontakt' | 'rozmowa' | 'decyzja' | 'przyjety' | 'odrzucony' | 'rezygnacja'

/** Somebody who wants to work in the office. The server makes the record; managers move it through the stages. */
export interface Kandydat {
  orgId: string
  imie: string
  nazwisko: string
  email: string
  telefon: string
  miasto: string
  linkedin?: string
  wiadomosc?: string
  doswiadczenie?: string
  rejestr?: string
  sprzedawal?: string[]
  /** Where he heard of the office, by the tag of the link. */
  zrodlo: string
  /** "reczne" when the office added him by hand. */
  zrodloWpisu?: string
  /** The offer that he answered, and what it said then. */
  stronaId?: string
  oferta?: { tytul: string; miasto: string; nazwaBiura: string }
  /** The language of the mails to him, when it is not Polish. */
  jezyk?: string
  etap: EtapRekrutacji
  utworzono: string
  zaktualizowano: string
  /** Oldest first; entries are only added. */
  historia: WpisKandydata[]
  decyzja?: DecyzjaRekrutacji
  /** Of older records. */
  notatka?: string
  pliki?: PlikKandydata[]
  faktyCV?: FaktyCv
  ocenaRozmowy?: OcenaRozmowy
  /** `adres` is where it went; mails of older days don't tell. */
  emailPotwierdzenie?: { stan: 'czeka' | 'wysylam' | 'wyslany' | 'blad'; kod?: string; kiedy?: string; adres?: string }
  wdrozenie?: Wdrozenie
  kontoAgenta?: KontoAgenta
  /** The structure's director has been asked for his account. */
  wniosekAgenta?: { kiedy: string }
  /** The director has refused it. */
  odmowaKonta?: { kiedy: string; powod: string }
  polecenie?: PolecenieKandydata
  /** On the reserve bench since `od`; `oferta` is the title of the offer that he was last invited to. */
  lawka?: { od: string; zaproszono?: string; oferta?: string }
  zgody?: { rekrutacja: boolean; przyszle: boolean; kiedy: string }
  /** The last day on which his data may be kept. */
  usunacPo: string
  mozliwyDuplikat?: boolean
}

export interface WpisKandydata {
  kiedy: string
  /** An e-mail, or "system". */
  kto: string
  co: string
}

export interface DecyzjaRekrutacji {
  jaka: 'przyjety' | 'odrzucony'
  kto: string
  kiedy: string
  powod?: string
}

export interface PlikKandydata {
  /** Names the stored file. */
  id: string
  nazwa: string
  rodzaj: RodzajPlikuKandydata
  /** Such as "PDF". */
  typ: string
}

export type RodzajPlikuKandydata = 'cv' | 'list' | 'certyfikat' | 'inny'

/** What the CV itself says; never a judgement. */
export interface FaktyCv {
  /** Missing once the facts are there. */
  stan?: 'czeka' | 'czytam' | 'blad'
  kod?: string
  praca?: { okres: string; stanowisko: string; firma: string }[]
  branze?: string[]
  sprzedawal?: string
  rejestr?: string
  wyksztalcenie?: string
  jezyki?: string
  prawoJazdy?: string
  certyfikaty?: string[]
}

/** By the criterion's id. */
export interface OcenaRozmowy {
  oceny: Record<string, number | null>
  notatki: Record<string, string>
  podsumowanie: string
  kiedy?: string
  kto?: string
}

/** Days; an empty text when a step was undone. */
export interface Wdrozenie {
  umowa?: string
  dokumenty?: string
  szkolenie?: string
  pierwszyKlient?: string
  knfNumer?: string
  knfData?: string
}

export interface KontoAgenta {
  uid: string
  email: string
  kiedy: string
  kto: string
  /** He already worked in the office, and the card was only joined to his account. */
  istnialo?: boolean
  zaproszenie?: { stan: StanZaproszenia; kiedy: string; kod?: string }
}

export interface PolecenieKandydata {
  uid: string
  nazwa: string
  /** In złoty. */
  premia: number
  wyplacona: boolean
  kiedy: string
}

/** A job offer with its public page. Its id is the page's code. */
export interface OfertaPracy {
  orgId: string
  stanowisko: string
  miasto: string
  forma: string
  wynagrodzenie: string
  tytul: string
  opis: string
  nazwaBiura: string
  /** Where candidates write about their data. */
  kontaktRodo: string
  /** The page takes applications. */
  aktywna: boolean
  utworzono: string
  utworzyl: string
  zaktualizowano: string
  jezyk?: string
  /** How often the page was opened; the server counts. */
  wejscia?: number
  /** What is kept of those who answered it and whose data had to go. */
  forgotten?: Pick<Kandydat, 'etap' | 'zrodlo' | 'zrodloWpisu'>[]
}

/** A mail to candidates, as the office words it. */
export interface SzablonRekrutacji {
  nazwa: string
  /** This kind can go out by itself. */
  maAuto: boolean
  auto: boolean
  temat: string
  tresc: string
}

export type SzablonyRekrutacji = Record<string, SzablonRekrutacji>

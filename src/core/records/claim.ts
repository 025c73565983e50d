import type { KeyPair, TextValues } from '../texts/text'

export type ClaimKindId =
  | 'komunikacja'
  | 'mieszkanie_dom'
  | 'oc_prywatne'
  | 'firma'
  | 'rolne'
  | 'podroz'
  | 'leczenie_za_granica'
  | 'nnw'
  | 'zdrowie_szpital'
  | 'powazne_zachorowanie'
  | 'zgon'
  | 'zycie_zdarzenie'
  | 'inne'

export type ClaimStatus =
  | 'robocza'
  | 'zgloszona'
  | 'dokumenty'
  | 'ogledziny'
  | 'decyzja'
  | 'wyplata'
  | 'reklamacja'
  | 'odmowa'
  | 'zamknieta'

/** What a policy and its terms say of the event. */
export type OcenaPokrycia = 'objete' | 'mozliwe' | 'nieobjete' | 'brak_owu'

/** In which role the agent handles a claim. */
export type TrybSzkody = 'agent_reprezentowane' | 'agent_inne_tu' | 'broker'

export type ClaimDeadlineKind =
  | 'zgloszenie_tu'
  | 'informacja_tu'
  | 'wyplata_30'
  | 'wyplata_po_wyjasnieniu'
  | 'bezsporna_30'
  | 'oc_90'
  | 'reklamacja_30'
  | 'przedawnienie'

export interface CytatOwu {
  tekst: string
  dokument: string
  strona: number
}

/** A policy that may pay. */
export interface PolisaSprawy {
  zrodlo: 'portfel' | 'reczna'
  /** The policy's key at that time, with its place in the client's list: compare `polisaId` first. */
  klucz: string
  /** The `id` of the client's policy; older cases and policies entered by hand have none. */
  polisaId?: string
  towarzystwo: string
  produkt: string
  numer: string
  owuProductId: string
  ocena: OcenaPokrycia
  cytat: CytatOwu | null
  uzasadnienie: string
  /** The agent chose it as one that pays. */
  wybrana: boolean
}

/** A step of the first-hour guide. */
export interface KrokPrzewodnika {
  id: string
  zrodlo: 'ogolny' | 'owu'
  /** Only on duties from the terms; a general step's text stands in the step table. */
  tekst?: string
  /** The terms in which such a duty stands. */
  dokument?: string
  /** The passage that says so. Older cases have none. */
  cytat?: CytatOwu
  zrobione: boolean
  kto?: string
  kiedy?: string
}

/** A document that the insurer will ask for. */
export interface BrakSprawy {
  /** A document kind. */
  id: string
  wymagany: boolean
  /** Empty while it is missing. */
  dokumentId: string
}

export interface TerminSprawy {
  /** The same as `rodzaj`. */
  id: string
  rodzaj: ClaimDeadlineKind
  /** `YYYY-MM-DD`, always a working day. */
  data: string
  /** Its mirror among the office's hard deadlines; empty until there is one. */
  deadlineId: string
  /** Somebody has closed it among the office's deadlines, and so it counts no more. */
  zamkniety?: boolean
  /** The day to which somebody has moved it there. */
  przesuniety?: string
}

export interface WyplataSprawy {
  data: string
  kwota: number
  /** Always empty on a personal case. */
  opis: string
  /** The day of the insurer's decision came from it. Older ones don't say. */
  decyzja?: boolean
  /** The `klucz` of the policy that it came from, where the insurer has several on this claim. */
  polisa?: string
}

export interface KwotySprawy {
  zadana: number
  wyplacona: number
  doplata: number
  waluta: string
}

/** The client's consent to the handling of health data. */
export interface ZgodaMedyczna {
  jest: boolean
  data: string
  zakres: string
  zrodlo: 'oswiadczenie_agenta'
  wersjaTekstu: string
  kto: string
  /** The day on which he withdrew it; `jest` is false since. */
  cofnieta?: string
}

export interface CoTeraz extends KeyPair {
  zmienne: TextValues
}

/**
 * What an agent keeps about one event that may lead to a payout. On a personal case (`osobowa`) nothing here tells of
 * the client's health: that lies in `medyczne`, which only the case's agent reads. Others get a personal case without
 * the fields that hint at it.
 */
export interface SprawaSzkody {
  leadId: string
  leadName: string
  orgId: string
  agentUid: string
  agentEmail: string
  /** Read it through `rodzajSzkody`. */
  rodzaj: ClaimKindId
  podrodzaj?: string
  osobowa: boolean
  dataZdarzenia: string
  miejsce?: string
  opis: string
  poszkodowany: { klucz: string; imie: string } | null
  polisy?: PolisaSprawy[]
  towarzystwo: string
  numerSzkodyTU: string
  dataZgloszeniaTU: string
  kanalZgloszenia: string
  dataWyjasnienia: string
  dataDecyzji: string
  dataReklamacji: string
  /** Paid from the motor liability insurance of the party at fault. */
  ocKomunikacyjne: boolean
  /** 0 when the terms don't say. */
  dniNaZgloszenie: number
  tryb: TrybSzkody | ''
  trybPowod: string
  status: ClaimStatus
  coTeraz: CoTeraz
  przewodnik?: KrokPrzewodnika[]
  braki?: BrakSprawy[]
  /** By date. */
  terminy: TerminSprawy[]
  kwoty: KwotySprawy
  wyplaty: WyplataSprawy[]
  ostatniaWyplata: string
  zgodaMedyczna: ZgodaMedyczna | null
  partner: unknown
  zgodaNaPrzekazanie: unknown
  przekazaniaHistoria: unknown[]
  zrodlo: 'kreator' | 'portfel_migracja'
  portfelRef: unknown
  createdAt: string
  createdBy: string
  updatedAt: string
  zamknietoAt: string
  deleted: boolean
  /** The day after which a closed personal case loses its personal data. */
  usunacDanePo: string
}

export type ClaimEventType =
  | 'utworzona'
  | 'status'
  | 'zgloszonoTU'
  | 'krok'
  | 'dokument'
  | 'dokumentMedyczny'
  | 'wyplata'
  | 'notatka'
  | 'zgoda'
  | 'migracja'
  | 'zamknieta'

/** An entry of the case's log. */
export interface ZdarzenieSprawy {
  typ: ClaimEventType
  opis: string
  meta: Record<string, unknown>
  kto: string
  ktoEmail: string
  kiedy: string
  /** May be shown to the client. */
  dlaKlienta: boolean
}

export interface DokumentSprawy {
  nazwa: string
  /** Never a medical kind. */
  rodzaj: string
  sciezka: string
  typ: string
  rozmiar: number
  dodal: string
  kiedy: string
  odczytAI: unknown
}

/** Under the id `opis`, one a case. */
export interface OpisMedyczny {
  typ: 'opis'
  opis: string
  rozpoznanie: string
  dniSzpitala: number
  kto: string
  kiedy: string
}

export interface NotatkaMedyczna {
  typ: 'notatka'
  opis: string
  kto: string
  kiedy: string
}

/** Written by the server, which keeps the file. */
export interface DokumentMedyczny {
  typ: 'dokument'
  nazwa: string
  rodzaj: string
  kto: string
  kiedy: string
}

export type WpisMedyczny = OpisMedyczny | NotatkaMedyczna | DokumentMedyczny

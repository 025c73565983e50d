import type { OrgAiFlags } from '../ai/aiFunctions'
import type { ServerTime } from '../database/documents'

/** An office. */
export interface Organization extends OrgAiFlags {
  name: string
  /** Shown as the office's name where present. */
  companyName?: string
  nip?: string
  createdAt?: string
  ownerEmail?: string
  /** "closed": the system's owner has confirmed the request. Its accounts are blocked, its data stay. */
  status?: 'active' | 'deletion_requested' | 'closed'
  deletionRequestedAt?: string
  deletedBy?: string

  require2FA?: boolean
  /** Managers see only a client's first name until the agent sells. On unless false. */
  ochronaDanychAgentow?: boolean
  polecajacyWylaczone?: boolean
  polecajacyTylkoMenadzer?: boolean

  strukturaId?: string | null
  strukturaNazwa?: string | null
  /** The server's copy of what the office's structure imposes. */
  politykaStruktury?:
    | (Partial<PolitykaStruktury> & {
        nazwa?: string
        strukturaId?: string
        /** What the office had chosen itself of what is imposed now. */
        wlasne?: OwnSwitches
      })
    | null

  /** Who gets the leads that arrive through the office's API key. */
  leadDistribution?: Record<string, unknown>
  logoMenuTlo?: string
  /** Percent. */
  stawkaProwizjiBiura?: number
  /** The month in which it was set ("2026-06"). The server notes it. */
  stawkaProwizjiOd?: string
  /** Earlier ones, each under the last month in which it counted ("2026-05"). The server notes them. */
  dawneStawkiProwizji?: Record<string, number>
  ofertaKlienta?: OfertaKlienta
  apk?: UstawieniaApk
  apiKey?: string
  /** The key's last characters, for display. */
  apiKeyKoniec?: string
}

/** An office's switches that its structure may take over. */
export type OwnSwitches = Pick<
  Organization,
  'require2FA' | 'ochronaDanychAgentow' | 'polecajacyWylaczone' | 'polecajacyTylkoMenadzer'
>

/** Whether sales are watched for a needs analysis. */
export interface UstawieniaApk {
  pilnuj?: boolean
  /** An analysis made on the insurer's form counts. */
  uznajDrukTU?: boolean
  /** Sales before this day do not count. */
  odKiedy?: string | null
  zmieniono?: string
  zmienil?: string
}

/** Several offices under directors. */
export interface Struktura {
  nazwa: string
  biura: string[]
  biuroDyrektora?: string | null
  polityka?: Partial<PolitykaStruktury> | null
}

/** An office of a structure, as its director's screens name it. */
export interface StructureOffice {
  orgId: string
  nazwa: string
}

export type ReferrerPolicyMode = 'wszyscy' | 'menadzer' | 'wylaczone'
export type AgentAddingMode = 'zatwierdza' | 'dyrektor'

/** What a structure imposes on its offices; null leaves the matter to them. */
export interface PolitykaStruktury {
  wymagaj2FA: true | null
  ochronaNazwisk: boolean | null
  polecajacy: ReferrerPolicyMode | null
  stawki: StawkiProwizji | null
  dodawanieAgentow: AgentAddingMode | null
  rodzajeSprzedazy: string[] | null
  ofertaKlienta: OfertaKlienta | null
}

/** Percentages of the premium, as decimal texts. */
export interface StawkiProwizji {
  commissionPercent: string
  bonusUpfront: string
  inkasoPercent: string
  inkasoBonus: string
  groupCommissionPercent: string
  groupBonusUpfront: string
  groupInkasoPercent: string
  groupInkasoBonus: string
}

/** What the client panel offers beside insurance. */
export interface OfertaKlienta {
  kredytHipoteczny?: boolean
  kredytGotowkowy?: boolean
  leasing?: boolean
  inwestycje?: boolean
  nieruchomosci?: boolean
  fotowoltaika?: boolean
  wlasne?: PozycjaWlasna[]
  partnerzy?: PartnerOferty[]
  /** Who confirmed the entry in the register of mortgage intermediaries, and when. */
  oswiadczenieKnf?: { data: string; kto: string }
}

export interface PozycjaWlasna {
  id: string
  nazwa: string
}

export interface PartnerOferty {
  id: string
  nazwa: string
  zakres: 'kancelaria' | 'rzeczoznawca' | 'warsztat' | 'lekarz' | 'notariusz' | 'inne'
  opis: string
  telefon: string
  link: string
  /** Policy categories at whose claims the partner is shown; empty means all. */
  rodzaje: string[]
}

/** A director has opened a client's card in one of his offices. */
export interface WgladDyrektora {
  orgId: string
  leadId: string
  dyrektorUid: string
  dyrektorEmail: string
  kiedy: ServerTime | null
}

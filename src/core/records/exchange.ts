// The leads exchange: what is on offer, what was bought, and the money that managers hand out for it.

/** What the exchange tells of a client before he is bought. */
export interface ListingDetails {
  category: string
  region: string
  /** The client's town. */
  location: string
  /** Of the person to be insured. */
  clientAge: number | string
  /** The form of employment. */
  profession: string
  healthIssues: string
  /** Not empty for a client with dependants. */
  childAge: number | string
  leadSource: string
  /** The verifier's report; one that begins with `marketAutoDescPrefix` was generated. */
  verifiedDesc: string
  coverageScope: string
  policyGoal: string
  monthlyPremium: number | string
  coverageAmount: number | string
  insuredPersons: string
  currentCoverage: string
  insurerPreference: string
  /** "Tak…", "Może…" or another answer to "one adviser for everything". */
  openToFullService: string
  otherInsurance: string[]
  preferredMeeting: string
  preferredContactTime: string
  /** The client's own answers. */
  formularzKlienta: { cel?: string; suma?: string }
  alertNote: string
  notes: string
}

/** A lead on offer, as everybody sees it. */
export interface LeadGieldy extends Partial<ListingDetails> {
  id: string
  /** PLN */
  basePrice?: number | string
  dodanyAt?: string
  /** Only for the person whose lead it already is. */
  agentUid?: string
  /** Who offers it, told to the exchange's own side. Its own stock has none. */
  seller?: string
}

/** An agent's wallet in PLN. */
export interface SaldoGieldy {
  saldo: number
  /** His own money. */
  wlasne: number
  /** What came from a bonus pool. */
  premia: number
}

export type SettlementType = 'flat' | 'split'

/** On which terms an agent passes a bought lead on. */
export interface ListingTerms {
  settlementType: SettlementType
  /** Whole PLN. */
  price: number
  /** The share of the commission that he wants with "split". */
  splitPercent: number
  marketNote: string
}

/** In PLN and per cent. */
export const listingLimits = {
  price: { min: 10, max: 100, step: 5 },
  splitPercent: { min: 5, max: 50, step: 5 },
} as const

/**
 * What state a purchase is in, for its buyer and its seller. Only the exchange writes it, under the listing's id, and
 * each purchase opens it anew. It outlives the client's card.
 */
export interface ComplaintRecord {
  status: 'KUPIONY' | 'REKLAMACJA' | 'UZNANA' | 'ODRZUCONA'
  leadId: string
  purchaseId: string
  buyerUid: string
  buyerEmail: string
  /** Empty for the exchange's own stock. */
  sellerUid: string
  purchasedAt: string
  /** What the buyer paid, in PLN. */
  price: number
  settlementType: SettlementType
  splitPercent: number | null
  /** A code of `complaintReasons`, or the text that the buyer saw. */
  complaintReason: string
  complaintNote: string
  complaintAt: string
  /** The reasons that the buyer reads. */
  decision: string
  /** The price was refunded before the seller had his part. */
  sellerGetsNothing: boolean
  /** With whom the buyer shares the commission. A fixed price tells nobody. */
  sellerName?: string
}

/** One sale, as its seller sees it. It outlives the client's card. */
export interface SoldContact {
  listingId: string
  sellerUid: string
  /** When the buyer got him. */
  at: string
  /** Grosze that the seller has still to get. */
  owed: number
  refundedAt: string
  /** When either side has erased what it held about him. */
  buyerForgotAt?: string
  sellerForgotAt?: string
  /** With whom the seller shares the commission. */
  buyerName?: string
}

/** A sale of one of the manager's people. Name and phone only while the buyer has the client's card. */
export interface SoldByTeam {
  id: string
  seller: string
  at: string
  name: string
  phone: string
}

export type PoolLevel = 'biuro' | 'struktura'

export interface OsobaPuli {
  uid: string
  imie: string
  rola: string
  zablokowany: boolean
  /** The bonus money that he has now, in PLN. */
  premia: number
  biuroId: string
}

export interface StanPuli {
  nazwa: string
  /** PLN */
  saldo: number
  osoby: OsobaPuli[]
  nazwyBiur: Record<string, string>
}

export interface WpisPuli {
  id: string
  typ: string
  /** PLN, never negative. */
  kwota: number
  /** How much of a handed-out bonus was taken back. */
  cofnieto?: number
  odbiorca?: string
  opis?: string
  kiedy: string
  ktoEmail?: string
}

export interface StronaDziennika {
  wpisy: WpisPuli[]
  /** Where the next page begins; null at the end. */
  nastepne: string | null
}

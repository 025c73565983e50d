import type { StawkiProwizji } from './organization'

export type PolicyCategoryId =
  | 'life'
  | 'health'
  | 'accident'
  | 'motor'
  | 'property'
  | 'travel'
  | 'liability'
  | 'business'
  | 'group'
  | 'transport'
  | 'agri'
  | 'investment'
  | 'other'

export type PolicyStatusId = 'active' | 'processing' | 'followup' | 'unpaid' | 'resignation' | 'upsell'
export type PaymentFrequency = 'monthly' | 'quarterly' | 'semi_annual' | 'annual'
export type PaymentMethod = 'manual' | 'direct_debit' | 'standing_order' | 'card' | 'company_transfer'
export type CommissionType = 'upfront' | 'inkaso'

/** A claim noted beside an insured person: typed by hand, or reported through the assistant (then with `status`). */
export interface MemberClaim {
  id: string
  date: string
  type: string
  amount: string
  status?: 'zgloszona' | 'wyplacona' | 'odmowa'
  numerSzkody?: string
  dataZgloszenia?: string
  zglosDo?: string
  towarzystwo?: string
  opis?: string
  zrodlo?: 'pomocnik'
  /** It happened to the client himself, not to somebody of his family. */
  oKliencie?: boolean
  /** The case that it has become. */
  sprawaId?: string
}

export interface PolicyMember {
  id?: string
  name?: string
  /** "?" marks a relation that nobody entered. */
  relation?: string
  /** Spreadsheet imports write this in place of `relation`. */
  role?: string
  birthdate?: string
  notes?: string
  isMain?: boolean
  claims?: MemberClaim[]
}

export interface PolicyDocument {
  id: string
  name: string
  url: string
  type: string
  uploadedAt: string
}

/** A rider on a policy. */
export interface DodatekPolisy {
  id: string
  nazwa: string
  produktId: string
  kod: string
  suma: number | null
  stawka: number | null
  zDokumentu: boolean
  zrodlo?: 'biblioteka' | 'owu' | 'ogolny' | 'zapisany'
}

/** A policy's link to the terms library. */
export interface OwuPolisy {
  produktId?: string
  produktNazwa?: string
  wersja?: { id: string; kod: string; dataOd: string; url: string } | null
  dodatki?: DodatekPolisy[]
  zrodlo?: 'reczny' | 'dokument'
  wybrano?: string
  zatwierdzono?: string
  /** The `kiedy` of the document reading whose riders were taken over. */
  odczytZastosowany?: string
}

/** The riders that were read from a policy document. */
export interface OwuOdczyt {
  kiedy: string
  produkt: string
  dodatki: { name: string; sum: string; dailyRate: string }[]
}

/** What is insured. The category decides which of these a policy shows. */
export interface PolicySubject {
  vehicleModel?: string
  vehiclePlate?: string
  vehicleVin?: string
  vehicleYear?: string
  propertyAddress?: string
  propertyKind?: string
  propertyArea?: string
  travelDestination?: string
  travelPersons?: string
  businessActivity?: string
  businessLocation?: string
  subjectDescription?: string
}

/** What a policy keeps of its sale. The next year's policy has its own. */
export interface NotesOfSale {
  /** A time, or the first day of cover of a policy that was only entered, listed, or late; empty when it counts in no month. */
  soldAt?: string
  /** The uid of the agent whose client it was then. Read both through `salesOf`. */
  soldBy?: string
  /** When it was typed, for one that counts from its first day: with the hour for a sale, else the day alone. */
  enteredOn?: string
  /** The hour of a sale whose policy was there already, out of a list or entered: it counts from its earlier day, if any. */
  saleEnteredAt?: string
  /** The day on which a sold policy first became active; empty while it never was. Kept by the server. */
  activeSince?: string
  /** What the seller had set on the day of the sale. It counts without a percent of the policy's own. Kept by the server. */
  ratesAtSale?: Partial<StawkiProwizji>
  /** He has become a company since. Read it through `isGroupPolicy`. */
  soldToPerson?: boolean
  /** Its seller has said so where it was taken for a renewal. */
  renewsNothing?: boolean
}

/** One policy inside a client's lead. Any field may be missing in stored data. */
export interface Policy extends PolicySubject, NotesOfSale {
  /** Given on write; older policies have none. */
  id?: string
  insurer?: string
  product?: string
  /** "W toku" stands for a number that is not known yet. */
  number?: string
  /** Read it through `policyCategoryOf`. */
  policyCategory?: string
  /** Always the annual total, never the instalment. Read it through `readMoney`. */
  premium?: string | number
  /** Imports write "yearly"; like every unknown value it counts as twelve payments. */
  paymentFrequency?: PaymentFrequency | 'yearly'
  paymentMethod?: PaymentMethod
  sumInsured?: string
  startDate?: string
  endDate?: string
  scope?: string
  notes?: string
  followUp?: string
  anniversaryReminderDays?: number | string
  birthdayReminderDays?: number | string
  /** Older data holds bare names too. Read it through `policyMembers`. */
  members?: (PolicyMember | string)[]
  documents?: PolicyDocument[]
  isCompleted?: boolean
  /** Missing reads as "active". */
  policyStatus?: PolicyStatusId
  commissionType?: CommissionType
  commissionPercent?: string | number
  /** In percent of the commission. */
  commissionBonus?: string | number
  lastReview?: string
  owu?: OwuPolisy | null
  /** The older form of `owu.produktId`. */
  owuProductId?: string
  owuOdczyt?: OwuOdczyt
  zPaneluKlienta?: boolean
  /** The premium was typed for each person. Read it through `followsPeople`. */
  isPricedByHead?: boolean
  /** The id that a policy from the client's portal had there. */
  idZPanelu?: string
}

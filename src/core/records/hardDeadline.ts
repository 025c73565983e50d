export type HardDeadlineKind =
  | 'polisa'
  | 'skladka'
  | 'szkoda'
  | 'oferta'
  | 'umowa'
  | 'platnosc'
  | 'urzad'
  | 'prawny'
  | 'inny'

/** A dated obligation that must not be missed. The server reminds of it some days before. */
export interface HardDeadline {
  orgId: string
  ownerUid: string
  /** Lower case. */
  ownerEmail: string
  ownerName: string
  leadId: string | null
  leadName: string
  /** The client's own, kept by the server: his agent's assistants hear only of clients whom he shares with them. */
  secretariatMode?: 'private' | 'shared' | null
  title: string
  kind: HardDeadlineKind
  /** `YYYY-MM-DD` */
  date: string
  /** What happens when it is missed. */
  consequence: string
  notes: string
  /** Days before the date on which a reminder goes out. */
  steps: number[]
  /** Those that went out. */
  remindersSent: number[]
  status: 'active' | 'done' | 'missed'
  createdAt: string
  createdBy: string
  closedAt: string | null
  closedBy: string | null
  closeNote: string
  /** Only on the deadlines of a claim, which the claim keeps up to date. */
  szkodaId?: string
  szkodaTermin?: string
  /** The day that the claim has for it. Somebody may have moved `date` to another one. */
  szkodaData?: string
  towarzystwo?: string
  numerSzkody?: string
  /** Where it happened; never of a personal claim. */
  miejsce?: string
  /** The claim closed it: it opens when the claim has the deadline again, whatever its date. */
  closedByClaim?: boolean
  /** Only where it reminds of a claim noted beside an insured person: the id of that `MemberClaim`. */
  wpisId?: string
}

/** What an assistant may do for an adviser. */
export interface DelegationScope {
  calendar: boolean
  notes: boolean
  clients: boolean
  finance: boolean
}

export type DelegationScopeKey = keyof DelegationScope

/** Whether the secretariat takes all of an adviser's clients or only those he passes on. */
export type DelegationIntake = 'all' | 'selected'

/** An adviser (the "boss") lets an assistant work for him. One a pair. */
export interface Delegation {
  bossUid: string
  bossEmail: string
  bossName: string
  assistantUid: string
  assistantEmail: string
  assistantName: string
  orgId: string
  scope: DelegationScope
  status: 'active' | 'revoked'
  createdAt: string
  createdBy: string
  revokedAt?: string | null
  /** Missing means "all". */
  intake?: DelegationIntake
  intakeChangedAt?: string
  intakeChangedBy?: string
  /** A substitute's access, which ends after the Warsaw day `expiresAt`. */
  temporary?: boolean | null
  expiresAt?: string | null
  replacingEmail?: string | null
}

/** The adviser for whom an assistant is working just now. */
export type ActingAs = Pick<Delegation, 'bossUid' | 'bossEmail' | 'bossName' | 'scope'>

/** The delegation under the adviser's e-mail. It gives no rights. */
export interface DelegationMirror extends Pick<
  Delegation,
  'bossUid' | 'bossEmail' | 'assistantUid' | 'assistantEmail' | 'orgId' | 'scope' | 'status' | 'revokedAt'
> {
  updatedAt: string
}

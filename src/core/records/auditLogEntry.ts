export type AuditLevel = 'info' | 'warning' | 'critical'

export interface AuditLogEntry {
  type: AuditLevel
  /** An upper-case code such as `GLOBAL_RESET`. */
  action: string
  details: string
  /** The acting user's e-mail. */
  user: string
  /** The server fills in the author's office when it is missing. */
  orgId?: string
  timestamp: string
  /** On an entry whose `details` name a client, so that they are blanked when he is forgotten. */
  leadId?: string
  /** How many leads an export took. */
  liczbaRekordow?: number
  ochronaDanychAgentow?: boolean
}

/** A month's premium goal of one agent or of the whole office. Always written whole. */
export interface CelSprzedazy {
  orgId: string
  typ: 'agent' | 'biuro'
  /** Null on the office's goal. */
  agentUid: string | null
  /** YYYY-MM. */
  miesiac: string
  skladka: number
  /** The uid of whoever set it. */
  ustawil: string
  zaktualizowano: string
}

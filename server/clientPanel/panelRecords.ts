// What is stored of the clients' portal. The portal, which is no part of this system, reads and writes the same records.
import type { StatusPanelu, PolisaZPanelu, StatusProsby, TrescProsby } from '@/core/records/clientPanel'

interface OfClient {
  leadId: string
  orgId: string
  /** The client's agent; it follows the lead. */
  agentUid: string
}

/** Under the lead's id. */
export interface StoredAccess extends OfClient {
  status: StatusPanelu
  /** The number that was invited. */
  telefon: string
  /** How many invitations went out: each has a link of its own, and only the last one opens. */
  zaproszen: number
  tokenHash: string
  zaproszenieWygasa: string
  ostatnioAt?: string
  /** Sessions that began earlier are over. */
  sesjeOd?: string
  /** The status that a client who was deleted for good gets back when he returns. */
  beforeDeletion?: StatusPanelu
}

export type StoredRequest = TrescProsby &
  OfClient & {
    /** The steps that the client has been told of: of each once, however often it is taken back. */
    powiadomiono?: StatusProsby[]
    /** Whoever has it in hand served the adviser when she got it. Else she keeps it while she is in the office. */
    forAssistant?: boolean
  }
export type StoredPolicy = Omit<PolisaZPanelu, 'id'> & OfClient

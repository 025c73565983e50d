import type { ClaimAuthor } from '@/core/claims/caseRecord'
import type { Database } from '@/platform/database'

/** For whom the claim services work. */
export interface ClaimsContext extends ClaimAuthor {
  db: Database
  /** The client's office, else the user's own. */
  orgId: string
  /** The user's own office. */
  orgIdKonta: string
}

import type { Database } from '@/platform/database'

/** For whom the claim services work. */
export interface ClaimsContext {
  db: Database
  user: { uid: string; email: string }
  /** The client's office, else the user's own. */
  orgId: string
  /** The user's own office. */
  orgIdKonta: string
}

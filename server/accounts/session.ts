import type { Path } from '@/core/database/documents'

/** What the accounts know about the holder of an identity token. */
export interface Session {
  id: string
  uid: string
  /** Lower case, never empty. */
  email: string
  emailVerified: boolean
  hasSecondFactor: boolean
  signedInAt: number
  expiresAt: number
  /** Signed out everywhere, blocked or deleted: the session may read only what the page needs to say so. */
  isEnded: boolean
  /** A super administrator's visit to another account. It counts only while that account's support window is open. */
  visit: { uid: string; email: string; until: number } | null
}

export type CheckToken = (token: string) => Promise<Session | null>

/**
 * One server-only document an account. It is written whenever something in `Session` changes (sign-out, second factor,
 * visit, block), so that open connections on every server work their rights out anew.
 */
export interface AccountState {
  disabled?: boolean
  /** Once its profile is gone: when its person was switched off, or else deleted. */
  blockedAt?: string
  /** Sessions that began before this moment are ended. */
  sessionsEndedAt?: number
  /** The uid of the manager or super administrator who made this login. */
  createdBy?: string
  /** The address it was made for; the profile that its maker writes must bear the same. */
  email?: string
  changedAt: number
}

export const accountStateCollection = 'account_state'

export function accountStatePath(uid: string): Path {
  return [accountStateCollection, uid]
}

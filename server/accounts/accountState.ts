/*
 * Keeps one state document per account: changes are merged into it with a fresh time, and its
 * `disabled` flag turns the account away with a refusal.
 */
import type { AccountContext } from './accountContext'
import { authRefusal } from './authRefusal'
import { type AccountState, accountStatePath } from './session'

/** Makes the account's open connections, on every server, work their rights out anew. */
export function touchAccount(
  { documents }: AccountContext,
  uid: string,
  changes: Partial<AccountState> = {},
): Promise<void> {
  return documents.set(accountStatePath(uid), { ...changes, changedAt: Date.now() }, { merge: true })
}

export async function demandNotBlocked({ documents }: AccountContext, uid: string): Promise<void> {
  const state = await documents.find<AccountState>(accountStatePath(uid))
  // An account that has no state document yet passes as not blocked.
  if (state?.disabled) throw authRefusal('auth/user-disabled')
}

/*
 * Ends a sign-in in one of two ways: an account without a second factor gets a session at once,
 * any other gets a refusal that carries a ticket, to be handed back together with a code. Both
 * ways check first that the account is not blocked.
 */
import type { SignedIn } from '@/core/people/accountWords'
import type { AccountContext } from './accountContext'
import { demandNotBlocked } from './accountState'
import { authRefusal } from './authRefusal'
import type { Login } from './logins'
import { proveSecondFactor, secondFactorsOf } from './secondFactors'
import { describeAccount, openSession } from './sessions'
import { issueTicket, readTicket, spendTicket } from './tickets'

/** For somebody who has given the password or the identity provider's word. */
export async function signIn(context: AccountContext, { uid, email }: Login): Promise<SignedIn> {
  await demandNotBlocked(context, uid)
  if ((await secondFactorsOf(context, uid)).length === 0) return letIn(context, uid)
  const { ticket } = await issueTicket(context, 'signIn', { uid })
  throw authRefusal('auth/multi-factor-auth-required', { pendingSecondFactor: { ticket, email } })
}

export async function signInWithCode(context: AccountContext, ticket: string, code: string): Promise<SignedIn> {
  const pending = await readTicket(context, 'signIn', ticket)
  if (!pending || pending.isExpired) throw authRefusal('auth/invalid-multi-factor-session')
  // Asked again, because the account may have been blocked since the ticket was issued.
  await demandNotBlocked(context, pending.uid)
  await proveSecondFactor(context, pending.uid, code)
  // Spent after the proof, so that a refused code leaves the ticket unspent. Of two requests with
  // the same ticket, one gets true here and the other is refused.
  if (!(await spendTicket(context, 'signIn', ticket))) throw authRefusal('auth/invalid-multi-factor-session')
  return letIn(context, pending.uid)
}

async function letIn(context: AccountContext, uid: string): Promise<SignedIn> {
  const token = await openSession(context, uid)
  return { token, account: await describeAccount(context, token) }
}

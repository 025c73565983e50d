import type { Verdict } from '../counters'
import { sendInvitation, sendPasswordLink } from './actionLinks'
import { type AccountContext, type AccountServices, openAccountContext } from './accountContext'
import {
  changeAddress,
  createAccount,
  deleteAccount,
  findByEmail,
  findLogin,
  hasNoAccounts,
  isUnused,
  type Login,
  type NewAccount,
} from './logins'
import { removeSecondFactors } from './secondFactors'
import type { CheckToken, Session } from './session'
import { checkToken, endAllSessions, openSession, removeSpentSessions } from './sessions'
import { forgetFailedSignIns, maySignIn } from './signInLimit'
import { removeSpentTickets } from './tickets'
import { endLapsedVisits, endVisit, startVisit } from './visits'

/** What the rest of the server may do with accounts. None of it checks a caller. */
export interface Accounts {
  checkToken: CheckToken
  /** Refuses with 409 when the address is taken. */
  createAccount(account: NewAccount): Promise<Login>
  findByEmail(email: string): Promise<Login | null>
  findByUid(uid: string): Promise<Login | null>
  isEmpty(): Promise<boolean>
  /** Nobody can sign in with it yet. */
  isUnused(uid: string): Promise<boolean>
  /** Of an unused login. Links that were mailed to the former address end. */
  changeAddress(uid: string, email: string): Promise<void>
  /** The login with its sessions and second factors. Its documents are the caller's to delete. */
  deleteAccount(uid: string): Promise<void>
  /** Mails a link for setting the password; does nothing for an unknown address. */
  sendPasswordLink(email: string): Promise<void>
  /** Mails somebody whose account another person has made a link for his password. Rejects when the mail surely fails. */
  sendInvitation(uid: string): Promise<'left' | 'unsure'>

  /** Signs the account in without any proof, and gives the identity token. */
  openSession(uid: string): Promise<string>
  /** Signs the account out everywhere, and marks its profile so that open pages say so. */
  endAllSessions(uid: string): Promise<void>
  /** Signs him out everywhere too: whoever has his phone may have his session. */
  removeSecondFactors(uid: string): Promise<void>
  maySignIn(email: string, origin: string): Promise<Verdict>
  forgetFailedSignIns(email: string, origin: string): Promise<void>

  startVisit(session: Session, visit: NonNullable<Session['visit']>): Promise<void>
  endVisit(session: Session): Promise<void>
  /** Ends and logs the visits whose time is over or whose consent was withdrawn. */
  endLapsedVisits(): Promise<void>
  /** Deletes sessions and links that nobody can use any more. */
  removeSpent(): Promise<void>

  /** For the routes in this folder. */
  context: AccountContext
}

export async function openAccounts(services: AccountServices): Promise<Accounts> {
  const context = await openAccountContext(services)
  return {
    checkToken: (token) => checkToken(context, token),
    createAccount: (account) => createAccount(context, account),
    findByEmail: (email) => findByEmail(context, email),
    findByUid: (uid) => findLogin(context, 'id', uid),
    isEmpty: () => hasNoAccounts(context),
    isUnused: (uid) => isUnused(context, uid),
    changeAddress: (uid, email) => changeAddress(context, uid, email),
    deleteAccount: (uid) => deleteAccount(context, uid),
    sendPasswordLink: (email) => sendPasswordLink(context, email),
    sendInvitation: (uid) => sendInvitation(context, uid),
    openSession: (uid) => openSession(context, uid),
    endAllSessions: (uid) => endAllSessions(context, uid),
    removeSecondFactors: (uid) => removeSecondFactors(context, uid),
    maySignIn: (email, origin) => maySignIn(context, email, origin),
    forgetFailedSignIns: (email, origin) => forgetFailedSignIns(context, email, origin),
    startVisit: (session, visit) => startVisit(context, session, visit),
    endVisit: (session) => endVisit(context, session.id),
    endLapsedVisits: () => endLapsedVisits(context),
    async removeSpent() {
      await removeSpentSessions(context)
      await removeSpentTickets(context)
    },
    context,
  }
}

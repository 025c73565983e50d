import { z } from 'zod'
import { toLowerTrimmed } from '@/core/contact/emails'
import { errorCode } from '@/core/texts/userError'
import type { AccountContext } from './accountContext'
import { touchAccount } from './accountState'
import { authRefusal } from './authRefusal'
import { revokeTickets } from './tickets'

export interface Login {
  uid: string
  email: string
  emailVerified: boolean
  name: string
}

export interface NewAccount {
  email: string
  /** Without one, the person sets it through a mailed link. */
  password?: string
  name: string
  emailVerified: boolean
  uid?: string
  /** The uid of whoever makes it for somebody else. */
  createdBy?: string
}

const shortestPassword = 6
const uniqueViolation = '23505'

export async function createAccount(context: AccountContext, account: NewAccount): Promise<Login> {
  const { password, name, emailVerified, uid, createdBy } = account
  const email = toLowerTrimmed(account.email)
  if (!z.email().safeParse(email).success) throw authRefusal('auth/invalid-email')
  if (password !== undefined) demandStrongPassword(password)

  const { id } = await context.library
    .createUser({ ...(uid && { id: uid }), email, name, emailVerified }, { method: 'admin' })
    .catch((error) => {
      throw errorCode(error) === uniqueViolation ? authRefusal('auth/email-already-in-use') : error
    })
  if (password !== undefined) await storePassword(context, id, password)
  if (createdBy) await touchAccount(context, id, { createdBy, email })
  return { uid: id, email, emailVerified, name }
}

export function findByEmail(context: AccountContext, email: string): Promise<Login | null> {
  return findLogin(context, 'email', toLowerTrimmed(email))
}

export async function findLogin({ pool }: AccountContext, by: 'id' | 'email', value: string): Promise<Login | null> {
  const columns = 'id as uid, email, "emailVerified", name'
  return (await pool.query(`select ${columns} from account_users where ${by} = $1`, [value])).rows[0] ?? null
}

export async function hasNoAccounts({ pool }: AccountContext): Promise<boolean> {
  return (await pool.query('select from account_users limit 1')).rowCount === 0
}

/** Nobody can sign in with it yet: it has neither a password nor a link to the identity provider. */
export async function isUnused({ library }: AccountContext, uid: string): Promise<boolean> {
  return (await library.findAccounts(uid)).length === 0
}

/** Only of a login that nobody uses yet. The links that went to the former address end first. */
export async function changeAddress(context: AccountContext, uid: string, email: string): Promise<void> {
  await revokeTickets(context, uid)
  if (!(await isUnused(context, uid))) throw authRefusal('auth/operation-not-allowed')
  await context.library.updateUser(uid, { email })
  await touchAccount(context, uid, { email })
}

export async function deleteAccount(context: AccountContext, uid: string): Promise<void> {
  await revokeTickets(context, uid)
  await context.library.deleteUser(uid)
  await touchAccount(context, uid)
}

export function demandStrongPassword(password: string, shortest = shortestPassword): void {
  if (password.length < shortest) throw authRefusal('auth/weak-password')
}

/** Links and half-finished sign-ins from the time of the old password end with it. */
export async function replacePassword(context: AccountContext, uid: string, password: string): Promise<void> {
  await storePassword(context, uid, password)
  await revokeTickets(context, uid)
}

async function storePassword({ library, passwords }: AccountContext, uid: string, password: string): Promise<void> {
  const hash = await passwords.hash(password)
  if (await library.findCredentialAccount(uid)) await library.updatePassword(uid, hash)
  else await library.linkAccount({ userId: uid, accountId: uid, providerId: 'credential', password: hash })
}

/** The login that this address and password open, if any. */
export async function loginByPassword(context: AccountContext, email: string, password: string): Promise<Login | null> {
  const login = await findByEmail(context, email)
  const hash = login && (await context.library.findCredentialAccount(login.uid))?.password
  if (hash) return (await context.passwords.verify({ hash, password })) ? login : null
  // As slow as a wrong password, so that the time does not tell which addresses have an account.
  await context.passwords.hash(password)
  return null
}

// A ticket is a random text that stands for one unfinished step of one account: a link in a mail, a sign-in that waits
// for its code, an authenticator that is being set up.
import type { AccountContext } from './accountContext'
import { newToken, tokenHash } from './secretTokens'

const usualLife = { resetPassword: 60, verifyEmail: 3 * 24 * 60, signIn: 5, enrolment: 15 }

export type TicketKind = keyof typeof usualLife

export interface TicketContent {
  uid: string
  /** Of an enrolment. */
  encryptedKey?: string
}

const identifierOf = (kind: TicketKind, ticket: string) => `${kind}:${tokenHash(ticket)}`

export async function issueTicket(
  { library }: AccountContext,
  kind: TicketKind,
  content: TicketContent,
  { lifeMinutes = usualLife[kind] }: { lifeMinutes?: number } = {},
): Promise<{ ticket: string; expiresAt: Date }> {
  const ticket = newToken()
  const expiresAt = new Date(Date.now() + lifeMinutes * 60_000)
  const value = JSON.stringify(content)
  await library.createVerificationValue({ identifier: identifierOf(kind, ticket), value, expiresAt })
  return { ticket, expiresAt }
}

export async function readTicket(
  { library }: AccountContext,
  kind: TicketKind,
  ticket: string,
): Promise<(TicketContent & { isExpired: boolean }) | null> {
  const stored = await library.findVerificationValue(identifierOf(kind, ticket))
  return stored && { ...JSON.parse(stored.value), isExpired: stored.expiresAt.getTime() <= Date.now() }
}

/** True for exactly one of those who try. */
export async function spendTicket({ library }: AccountContext, kind: TicketKind, ticket: string): Promise<boolean> {
  return (await library.consumeVerificationValue(identifierOf(kind, ticket))) !== null
}

export async function revokeTickets({ pool }: AccountContext, uid: string): Promise<void> {
  await pool.query(`delete from account_tickets where value::jsonb ->> 'uid' = $1`, [uid])
}

export async function removeSpentTickets({ pool }: AccountContext): Promise<void> {
  await pool.query(`delete from account_tickets where "expiresAt" < now() - interval '30 days'`)
}

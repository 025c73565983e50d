// The mails that lead to the page `/email-action`, and what that page may do with their codes.
import { escapeHtml } from '@/core/texts/escapeHtml'
import type { AccountContext } from './accountContext'
import { demandNotBlocked, touchAccount } from './accountState'
import { authRefusal } from './authRefusal'
import { demandStrongPassword, findByEmail, findLogin, type Login, replacePassword } from './logins'
import { replaceSessions } from './sessions'
import { issueTicket, readTicket, spendTicket } from './tickets'
import { Refusal } from '../functions/frame/Refusal'
import { say } from '../say'
import { sendNow } from '../sendNow'

const shortestResetPassword = 8

const letters = {
  resetPassword: {
    mode: 'resetPassword',
    subject: 'server.accounts.passwordMailSubject',
    lead: 'server.accounts.passwordMailLead',
    button: 'server.accounts.passwordMailButton',
  },
  /** For an account that somebody else has made. */
  invitation: {
    mode: 'resetPassword',
    lifeMinutes: 7 * 24 * 60,
    subject: 'server.accounts.invitationMailSubject',
    lead: 'server.accounts.invitationMailLead',
    button: 'server.accounts.passwordMailButton',
  },
  verifyEmail: {
    mode: 'verifyEmail',
    subject: 'server.accounts.confirmMailSubject',
    lead: 'server.accounts.confirmMailLead',
    button: 'server.accounts.confirmMailButton',
  },
} as const

type Mode = (typeof letters)[keyof typeof letters]['mode']

const buttonStyle =
  'display:inline-block;padding:12px 20px;border-radius:8px;background:#1e293b;color:#fff;text-decoration:none'

/** Whether it has surely left; refused when it surely has not. The link works in both cases. */
export async function sendActionLink(
  context: AccountContext,
  letter: keyof typeof letters,
  { uid, email }: Pick<Login, 'uid' | 'email'>,
): Promise<'left' | 'unsure'> {
  const { mode, subject, lead, button, ...life } = letters[letter]
  const { ticket } = await issueTicket(context, mode, { uid }, life)
  const link = `${context.settings.PUBLIC_URL}/email-action?mode=${mode}&oobCode=${ticket}`
  const text = (key: string) => escapeHtml(say(key, { email }))
  return sendNow(context, {
    message: {
      channel: 'email',
      from: 'KELVO',
      to: email,
      subject: say(subject),
      html: `<div style="font:15px/1.5 sans-serif">
<p>${text(lead)}</p>
<p><a href="${link}" style="${buttonStyle}">${text(button)}</a></p>
<p style="color:#64748b">${text('server.accounts.mailNotAskedFor')}</p>
</div>`,
      holdsSecret: true,
    },
    mayStayInOutbox: true,
    left: () => 'left' as const,
    unsure: () => 'unsure' as const,
    cannot: (_tx, why) => why,
  })
}

/** Rejects only when it can be sent once more. */
export async function sendPasswordLink(context: AccountContext, email: string): Promise<void> {
  const login = await findByEmail(context, email)
  if (login) await sendActionLink(context, 'resetPassword', login)
}

/** Rejects when the mail cannot be sent. */
export async function sendInvitation(context: AccountContext, uid: string): Promise<'left' | 'unsure'> {
  const login = await findLogin(context, 'id', uid)
  if (!login) throw new Refusal(400, say('server.unknownRecord'))
  return sendActionLink(context, 'invitation', login)
}

/** Whose link it is. Looking does not use it up: mail gateways open links by themselves. */
export async function loginOfLink(context: AccountContext, mode: Mode, code: string): Promise<Login> {
  const ticket = await readTicket(context, mode, code)
  const login = ticket && (await findLogin(context, 'id', ticket.uid))
  if (!login) throw authRefusal('auth/invalid-action-code')
  if (ticket.isExpired) throw authRefusal('auth/expired-action-code')
  await demandNotBlocked(context, login.uid)
  return login
}

export async function confirmAddress(context: AccountContext, code: string): Promise<void> {
  const uid = await spendLink(context, 'verifyEmail', code)
  await context.library.updateUser(uid, { emailVerified: true })
  await touchAccount(context, uid)
}

export async function resetPassword(context: AccountContext, code: string, password: string): Promise<void> {
  demandStrongPassword(password, shortestResetPassword)
  const uid = await spendLink(context, 'resetPassword', code)
  await replacePassword(context, uid, password)
  await replaceSessions(context, uid)
  // The link has proved the mailbox. Marked last, so that whoever knew the old password never gains by it.
  await context.library.updateUser(uid, { emailVerified: true })
}

async function spendLink(context: AccountContext, mode: Mode, code: string): Promise<string> {
  const { uid } = await loginOfLink(context, mode, code)
  if (!(await spendTicket(context, mode, code))) throw authRefusal('auth/invalid-action-code')
  return uid
}

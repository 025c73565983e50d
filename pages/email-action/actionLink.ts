// What the link of an account mail asks for, and what comes of it.
import { publicUrl } from '@/core/settings'
import { section, translate } from '@/core/texts/text'
import { errorCode, errorMessage } from '@/core/texts/userError'
import { applyActionCode, checkPasswordResetCode } from '@/platform/accounts'

const text = section('emailAction')

/** How the page ends, and where its buttons lead. Only a failure has a second button. */
export interface Ending {
  title: string
  text: string
  loginUrl: string
  retry?: { label: string; url: string }
}

/** A valid link for setting a password. Its code is still unused: mail gateways open links by themselves. */
export interface PasswordLink {
  oobCode: string
  email: string
}

const failureKeys: Record<string, string> = {
  'auth/invalid-action-code': 'emailAction.linkInvalid',
  'auth/expired-action-code': 'emailAction.linkExpired',
  'auth/user-disabled': 'emailAction.accountBlocked',
  'auth/weak-password': 'emailAction.passwordWeak',
  'auth/network-request-failed': 'emailAction.noNetwork',
}

/** `hint` says how to get a new link when this one has expired. */
export function komunikatBledu(error: unknown, hint: string): string {
  const key = failureKeys[errorCode(error)]
  return key ? translate(key, { hint }) : errorMessage(error) || text('unknownError')
}

/** The link's `continueUrl` counts only within the app: the page must not lead anybody to a stranger's site. */
export function continueAddress(query: URLSearchParams, flag?: 'verified' | 'resend'): string {
  const wanted = query.get('continueUrl') ?? ''
  const isOurs =
    /^https?:/i.test(wanted) && URL.canParse(wanted) && new URL(wanted).origin === new URL(publicUrl).origin
  const address = new URL(isOurs ? wanted : publicUrl)
  if (flag) address.searchParams.set(flag, '1')
  return address.href
}

export function isPasswordLink(query: URLSearchParams): boolean {
  return query.get('mode') === 'resetPassword' && Boolean(query.get('oobCode'))
}

export async function followLink(query: URLSearchParams): Promise<Ending | PasswordLink> {
  const oobCode = query.get('oobCode')
  if (!oobCode) return verificationFailure(query, text('codeMissing'))
  return isPasswordLink(query) ? checkPasswordLink(query, oobCode) : confirmAddress(query, oobCode)
}

async function confirmAddress(query: URLSearchParams, oobCode: string): Promise<Ending> {
  try {
    await applyActionCode(oobCode)
  } catch (error) {
    return verificationFailure(query, komunikatBledu(error, text('verifyAgainHint')))
  }
  return {
    title: text('verifiedTitle'),
    text: text(query.get('mode') === 'recoverEmail' ? 'recovered' : 'verified'),
    loginUrl: continueAddress(query, 'verified'),
  }
}

function verificationFailure(query: URLSearchParams, reason: string): Ending {
  return {
    title: text('failedTitle'),
    text: reason,
    loginUrl: continueAddress(query),
    retry: { label: text('resendInApp'), url: continueAddress(query, 'resend') },
  }
}

async function checkPasswordLink(query: URLSearchParams, oobCode: string): Promise<Ending | PasswordLink> {
  try {
    return { oobCode, email: await checkPasswordResetCode(oobCode) }
  } catch (error) {
    return {
      title: text('linkFailedTitle'),
      text: komunikatBledu(error, text('newPasswordLinkHint')),
      loginUrl: continueAddress(query),
      retry: { label: text('resend'), url: publicUrl },
    }
  }
}

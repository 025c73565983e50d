// What signing in with a one-time code and setting one up have in common.
import { errorCode } from '@/core/texts/userError'

/**
 * Serves both as the default cut for typed codes and as the digit count in the authenticator
 * address when none is given.
 */
export const otpCodeLength = 6

const issuer = 'KELVO'
/** Both Arabic-Indic ranges begin at a multiple of 16, so the last hexadecimal place is the digit's value. */
const arabicIndicDigit = /[\u0660-\u0669\u06f0-\u06f9]/g

/**
 * The order matters: \D also matches Arabic-Indic digits, so they are converted first, as U+0663
 * is 1635 and 1635 % 16 gives 3. Cutting comes last, so that spaces and dashes take up no places:
 * "12 34-567" gives "123456".
 */
export function normalizeCodeDigits(value: string | number | null | undefined, maximum = otpCodeLength): string {
  return String(value ?? '')
    .replace(arabicIndicDigit, (digit) => String(digit.charCodeAt(0) % 16))
    .replace(/\D/g, '')
    .slice(0, maximum)
}

function plainSecret(secret: string | undefined): string {
  return (secret ?? '').replace(/\s/g, '').toUpperCase()
}

export function groupTotpSecret(secret: string): string {
  // The lookahead asks for a further character after each four, so "abcdefgh" becomes "ABCD EFGH"
  // with no space at the end.
  return plainSecret(secret).replace(/.{4}(?=.)/g, '$& ')
}

export function isWithinMinutes(time: string, now = Date.now(), minutes = 4): boolean {
  // A time in the future gives a negative difference and counts as within; an unreadable one gives
  // NaN, for which the comparison is false.
  return now - Date.parse(time) <= minutes * 60_000
}

export function secondsUntil(time: string, now = Date.now()): number | null {
  const leftMs = Date.parse(time) - now
  // NaN has to be caught first, since Math.max would pass it on instead of giving 0.
  return Number.isNaN(leftMs) ? null : Math.max(0, Math.floor(leftMs / 1000))
}

interface KeyUriParts {
  klucz?: string
  konto?: string
  wydawca?: string
  algorytm?: string
  cyfry?: number
  okres?: number
}

/** The address that authenticator apps read from the QR code. */
export function buildOtpauthUri({ klucz, konto, wydawca = issuer, algorytm, cyfry, okres }: KeyUriParts): string {
  // Each part is encoded by itself, so the colon between them stays the only bare one. A blank
  // account name is replaced by the issuer.
  const label = `${encodeURIComponent(wydawca)}:${encodeURIComponent(konto?.trim() || wydawca)}`
  const parameters = [
    `secret=${plainSecret(klucz)}`,
    `issuer=${encodeURIComponent(wydawca)}`,
    `algorithm=${encodeURIComponent((algorytm || 'SHA1').toUpperCase())}`,
    `digits=${cyfry || otpCodeLength}`,
    `period=${okres || 30}`,
  ]
  return `otpauth://totp/${label}?${parameters.join('&')}`
}

export type AuthErrorClass =
  | 'zlyKod'
  | 'wygaslo'
  | 'zalogujPonownie'
  | 'niepotwierdzonyEmail'
  | 'zaDuzoProb'
  | 'siec'
  | 'inny'

/**
 * Codes that are not listed, and failures without a code, end up as "inny" in classifyAuthError.
 */
const classOfCode = new Map<string, AuthErrorClass>([
  ['auth/invalid-verification-code', 'zlyKod'],
  ['auth/missing-code', 'zlyKod'],
  ['auth/code-expired', 'wygaslo'],
  ['auth/invalid-multi-factor-session', 'wygaslo'],
  ['auth/missing-multi-factor-session', 'wygaslo'],
  ['auth/multi-factor-info-not-found', 'wygaslo'],
  ['auth/requires-recent-login', 'zalogujPonownie'],
  ['auth/user-token-expired', 'zalogujPonownie'],
  ['auth/unverified-email', 'niepotwierdzonyEmail'],
  ['auth/too-many-requests', 'zaDuzoProb'],
  ['auth/network-request-failed', 'siec'],
])

/** Takes a failure or its code. */
export function classifyAuthError(failure: unknown): AuthErrorClass {
  return classOfCode.get(typeof failure === 'string' ? failure : errorCode(failure)) ?? 'inny'
}

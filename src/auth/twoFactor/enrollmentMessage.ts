/*
 * Turns a failed request into a translated message together with the kind that the steps branch
 * on.
 */
import { translate } from '@/core/texts/text'
import { errorCode } from '@/core/texts/userError'
import { type AuthErrorClass, classifyAuthError } from '../authCodes'

type FailureKind = AuthErrorClass | 'zleHaslo'

export interface EnrollmentMessage {
  kind: FailureKind | 'info'
  text: string
}

/**
 * The full Record makes the compiler demand a text for every new kind.
 */
const failureKeys: Record<FailureKind, string> = {
  zlyKod: 'twoFactor.bladZlyKod',
  wygaslo: 'twoFactor.bladWygaslo',
  zalogujPonownie: 'twoFactor.bladZalogujPonownie',
  niepotwierdzonyEmail: 'twoFactor.bladEmail',
  zaDuzoProb: 'twoFactor.bladZaDuzoProb',
  siec: 'twoFactor.bladSiec',
  zleHaslo: 'twoFactor.bladHaslo',
  inny: 'twoFactor.bladInny',
}

/**
 * Callers name the kind when they know more than the error tells, as with 'zleHaslo'.
 */
export function failureMessage(error: unknown, kind: FailureKind = classifyAuthError(error)): EnrollmentMessage {
  return { kind, text: translate(failureKeys[kind], { kod: errorCode(error) || '?' }) }
}

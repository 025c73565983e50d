// The ways into the app. None of them throws: each ends in an outcome that the sign-in screen can show.
import { translate } from '@/core/texts/text'
import { errorCode, errorMessage } from '@/core/texts/userError'
import {
  type PendingSecondFactor,
  pendingSecondFactorOf,
  signInWithPassword,
  signInWithProvider,
  signInWithSecondFactor,
} from '@/platform/accounts'
import { type AuthErrorClass, classifyAuthError } from './authCodes'
import type { Credentials } from './biometricPlugin'
import { storeSignInCredentials } from './credentialStore'
import { markPasswordLogin } from './deviceMarks'
import { checkAccessAfterSignIn } from './login/checkAccessAfterSignIn'
import { fetchLoginAllowed, reportFailedLogin, resetFailedLogins } from './login/throttleCalls'

/** A sign-in that waits for its one-time code, with the password when one was given. */
export interface CodeStep extends PendingSecondFactor {
  password?: string
}

/** All empty when the person has changed his mind. */
export interface SignInOutcome {
  isSignedIn?: true
  codeStep?: CodeStep
  error?: string
  isCodeWrong?: boolean
}

export const lockdownKey = 'sek.LoginScreen.systemJestTymczasowoWstrzymanyPrzezAdmin'
const blockedKey = 'sek.LoginScreen.twojeKontoZostaloZablokowanePrzezAdminis'
const providerUnconfiguredKey = 'sek.LoginScreen.logowanieGoogleNieJestJeszczeSkonfigurow'

const passwordRefusals: Record<string, string> = {
  'auth/invalid-credential': 'auth.errors.invalidCredentials',
  'auth/user-disabled': blockedKey,
}

const providerRefusals: Record<string, string> = {
  'auth/account-exists-with-different-credential': 'sek.LoginScreen.tenAdresEMailMaJuz',
  'auth/google-no-token': providerUnconfiguredKey,
  'auth/user-disabled': blockedKey,
}

/** After these the same may be sent again. */
const passingTroubles: Partial<Record<AuthErrorClass, string>> = {
  zaDuzoProb: 'auth.errors.tooManyRequests',
  siec: 'twoFactor.bladSiec',
}

export function passingTroubleKey(error: unknown): string | undefined {
  return passingTroubles[classifyAuthError(error)]
}

const refused = (key: string): SignInOutcome => ({ error: translate(key) })

export async function signInByPassword(email: string, password: string): Promise<SignInOutcome> {
  const { blocked, retryAfterSeconds } = await fetchLoginAllowed(email)
  if (blocked) {
    const minutes = Math.ceil((retryAfterSeconds || 60) / 60)
    return { error: translate('sek.LoginScreen.zaDuzoNieudanychProbLogowaniaNa', { minutes }) }
  }

  try {
    await signInWithPassword(email, password)
  } catch (error) {
    if (errorCode(error) === 'auth/invalid-credential') reportFailedLogin(email)
    return passwordFailure(error, password)
  }
  // Before anything is awaited: the root knows of the sign-in by now, and a phone would lock at once.
  markPasswordLogin()
  return (await checkAccessAfterSignIn(email)) ? welcome(email, password) : refused(lockdownKey)
}

export async function signInByStoredCredentials({ username, password }: Credentials): Promise<SignInOutcome> {
  try {
    await signInWithPassword(username, password)
  } catch (error) {
    return passwordFailure(error, password)
  }
  markPasswordLogin()
  return { isSignedIn: true }
}

export async function signInByCode(codeStep: CodeStep, code: string): Promise<SignInOutcome> {
  try {
    await signInWithSecondFactor(codeStep, code)
  } catch (error) {
    return codeFailure(error, codeStep)
  }
  markPasswordLogin()
  return welcome(codeStep.email, codeStep.password)
}

/** Call it straight from the click: it opens a pop-up. */
export async function signInByProvider(): Promise<SignInOutcome> {
  try {
    const { email } = await signInWithProvider()
    markPasswordLogin()
    return (await checkAccessAfterSignIn(email)) ? { isSignedIn: true } : refused(lockdownKey)
  } catch (error) {
    return providerFailure(error)
  }
}

async function welcome(email: string, password: string | undefined): Promise<SignInOutcome> {
  resetFailedLogins(email)
  if (password) await storeSignInCredentials(email, password)
  return { isSignedIn: true }
}

function passwordFailure(error: unknown, password: string): SignInOutcome {
  const pending = pendingSecondFactorOf(error)
  if (pending) return { codeStep: { ...pending, password } }
  console.warn('Login error:', errorCode(error))
  return refused(passwordRefusals[errorCode(error)] ?? passingTroubleKey(error) ?? 'auth.errors.generic')
}

function codeFailure(error: unknown, codeStep: CodeStep): SignInOutcome {
  console.warn('MFA error:', errorCode(error))
  if (errorCode(error) === 'auth/user-disabled') return refused(blockedKey)
  if (classifyAuthError(error) === 'wygaslo') return refused('twoFactor.loginWygaslo')
  const trouble = passingTroubleKey(error)
  return { ...refused(trouble ?? 'twoFactor.invalidCodeError'), codeStep, isCodeWrong: !trouble }
}

function providerFailure(error: unknown): SignInOutcome {
  const pending = pendingSecondFactorOf(error)
  if (pending) return { codeStep: pending }
  const code = errorCode(error)
  console.warn('Google login error:', code)

  // The phone's plugin has no codes of ours: it speaks in messages and the numbers of its system.
  const message = errorMessage(error)
  if (code === 'auth/popup-closed-by-user' || /cancel|12501|user closed/i.test(message)) return {}
  if (code in providerRefusals) return refused(providerRefusals[code])
  if (/DEVELOPER_ERROR|10:|12500/i.test(message)) return refused(providerUnconfiguredKey)
  return refused(passingTroubleKey(error) ?? 'sek.LoginScreen.nieUdaloSieZalogowacPrzezGoogle')
}

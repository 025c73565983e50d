// The client's side of the accounts. Every call fails with an `AuthError`: test it by `errorCode(error)`.

export type { Account, AuthCode, PendingSecondFactor, SecondFactor, TotpSecret } from '@/core/people/accountWords'
export { AuthError } from '@/core/people/accountWords'
export {
  applyActionCode,
  checkPasswordResetCode,
  confirmPasswordReset,
  sendEmailVerification,
  sendPasswordResetEmail,
} from './actionCodes'
export { closeSupportSession } from './closeSupportSession'
export { createLogin } from './createLogin'
export { auth, idToken, onAccountChange, onSessionRefused, reloadAccount, type SessionPause } from './currentAccount'
export {
  enrollTotp,
  generateTotpSecret,
  reauthenticateWithPassword,
  reauthenticateWithProvider,
  removeSecondFactor,
  updateDisplayName,
  updatePassword,
} from './ownAccount'
export {
  pendingSecondFactorOf,
  signInWithPassword,
  signInWithProvider,
  signInWithSecondFactor,
  signOut,
} from './signIn'

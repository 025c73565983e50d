// The words in which client and server speak of accounts.

export interface SecondFactor {
  id: string
  displayName: string
}

/** The signed-in account, as this session sees it. */
export interface Account {
  uid: string
  /** Lower case, never empty. */
  email: string
  emailVerified: boolean
  /** Empty when the account has none. */
  displayName: string
  /** The ways in which it can sign in. */
  providers: ('password' | 'identity-provider')[]
  secondFactors: SecondFactor[]
  /** ISO time of the sign-in, or of the latest confirmation of identity. */
  signedInAt: string
  /** The account that a super administrator is visiting, until this moment (ms). */
  visit: { uid: string; email: string; until: number } | null
  /** He may practise presenting KELVO itself in the trainer. */
  isPresenter?: boolean
}

export interface SignedIn {
  token: string
  account: Account
}

/** A sign-in that still needs a one-time code. */
export interface PendingSecondFactor {
  ticket: string
  email: string
}

/** What an authenticator app needs, and what the server needs back to finish the enrolment. */
export interface TotpSecret {
  ticket: string
  /** Base32. */
  secretKey: string
  hashingAlgorithm: string
  codeLength: number
  codeIntervalSeconds: number
  /** ISO time after which enrolling with this secret fails with `auth/code-expired`. */
  enrollmentCompletionDeadline: string
}

/** Where the pop-up goes, and what the page keeps until the identity provider has answered. */
export interface ProviderConsent {
  url: string
  state: string
  verifier: string
}

/** The identity provider's word: the code from its pop-up, or the ID token from the phone shell's plugin. */
export type ProviderProof = { code: string; verifier: string } | { idToken: string }

/** The pop-up hands the provider's answer to the page over the broadcast channel of this name. */
export const providerChannel = 'kelvo-identity-provider'

/** What `deleteMyAccount` expects as `confirm`. */
export const deleteAccountConfirmation = 'USUN'

export type ServerAuthCode =
  | 'auth/account-exists-with-different-credential'
  | 'auth/code-expired'
  | 'auth/email-already-in-use'
  | 'auth/expired-action-code'
  | 'auth/invalid-action-code'
  | 'auth/invalid-argument'
  | 'auth/invalid-credential'
  | 'auth/invalid-email'
  | 'auth/invalid-multi-factor-session'
  | 'auth/invalid-verification-code'
  | 'auth/multi-factor-auth-required'
  | 'auth/multi-factor-info-not-found'
  | 'auth/operation-not-allowed'
  | 'auth/requires-recent-login'
  /** A new password or second factor, set on another device, has ended the session. */
  | 'auth/session-replaced'
  /** The session went with a restore of an earlier state, and nobody has ended it. */
  | 'auth/session-undone'
  | 'auth/too-many-requests'
  | 'auth/unverified-email'
  | 'auth/user-disabled'
  | 'auth/user-token-expired'
  | 'auth/weak-password'

export type AuthCode =
  | ServerAuthCode
  | 'auth/cancelled-popup-request'
  | 'auth/google-no-token'
  | 'auth/internal-error'
  | 'auth/network-request-failed'
  | 'auth/popup-blocked'
  | 'auth/popup-closed-by-user'

/** Every failure of an account operation. The server's come with a Polish sentence as their message. */
export class AuthError extends Error {
  override name = 'AuthError'

  constructor(
    readonly code: AuthCode,
    message: string = code,
    readonly pendingSecondFactor: PendingSecondFactor | null = null,
  ) {
    super(message)
  }
}

/*
 * Runs the set-up of a second factor as a small state machine that a component shows through
 * onChange. start() either fetches a secret or first asks for identity; a full code then goes to
 * enrollTotp, and success ends in 'gotowe'. Refusals listed in detours lead to the password or
 * e-mail step, from where confirmIdentity or checkEmailConfirmed leads back to the code. The
 * secret is also kept outside the instance, in pendingTotpSecret, so a new Enrollment for the same
 * account can pick it up.
 */
import { translate } from '@/core/texts/text'
import { errorCode } from '@/core/texts/userError'
import {
  type Account,
  enrollTotp,
  generateTotpSecret,
  reauthenticateWithPassword,
  reauthenticateWithProvider,
  reloadAccount,
  sendEmailVerification,
  type TotpSecret,
} from '@/platform/accounts'
import { type AuthErrorClass, classifyAuthError, isWithinMinutes, otpCodeLength } from '../authCodes'
import { type EnrollmentMessage, failureMessage } from './enrollmentMessage'
import { forgetTotpSecret, keepTotpSecret, pendingTotpSecret } from './pendingTotpSecret'
import { unsentLinkKey } from '../unsentNotice'

export interface EnrollmentState {
  step: 'start' | 'kod' | 'haslo' | 'email' | 'blad' | 'gotowe'
  /**
   * Null until #generate succeeds and again after it fails. A detour from #enroll leaves it in
   * place, so that the typed code can be sent again.
   */
  secret: TotpSecret | null
  code: string
  message: EnrollmentMessage | null
  busy: boolean
}

export const enrollmentStart: EnrollmentState = { step: 'start', secret: null, code: '', message: null, busy: false }

const factorName = 'TOTP — aplikacja uwierzytelniająca'

/** Refusals that the person can mend on a step of their own. */
const detours: Partial<Record<AuthErrorClass, EnrollmentState['step']>> = {
  zalogujPonownie: 'haslo',
  niepotwierdzonyEmail: 'email',
}

/** The steps of setting up a second factor. One request runs at a time; a press in that time is dropped. */
export class Enrollment {
  #state = enrollmentStart

  constructor(
    readonly account: Account,
    private readonly onChange: (state: EnrollmentState) => void,
  ) {}

  async start(): Promise<void> {
    const { uid, signedInAt } = this.account
    // A kept secret can be shown without asking the server, so the age of the sign-in matters only
    // when a new one has to be generated.
    if (pendingTotpSecret(uid) || isWithinMinutes(signedInAt)) await this.#run(() => this.#generate())
    else this.#set({ step: 'haslo' })
  }

  startAfresh(): Promise<void> {
    return this.#run(() => this.#generateAfresh())
  }

  /** The sixth digit sends the code. */
  async typeCode(code: string): Promise<void> {
    const { busy, message } = this.#state
    if (busy) return
    // Typing clears a complaint about the code. Other messages stay until the next request, when
    // #run clears them.
    this.#set({ code, message: message?.kind === 'zlyKod' ? null : message })
    await this.submitCode()
  }

  async submitCode(): Promise<void> {
    if (this.#hasCode()) await this.#run(() => this.#enroll())
  }

  /** Without a password it goes through the identity provider's pop-up: call it straight from the click. */
  confirmIdentity(password?: string): Promise<void> {
    // #run calls the action before its first await, so the pop-up still opens within the click; an
    // await placed ahead of it could get the pop-up blocked.
    return this.#run(async () => {
      try {
        await (password ? reauthenticateWithPassword(password) : reauthenticateWithProvider())
      } catch (error) {
        console.warn('2FA: potwierdzenie tożsamości', errorCode(error))
        // The same error code counts as a wrong password only if a password was given; a provider
        // refusal is left to classifyAuthError.
        const isWrongPassword = Boolean(password) && errorCode(error) === 'auth/invalid-credential'
        return this.#set({ message: failureMessage(error, isWrongPassword ? 'zleHaslo' : undefined) })
      }
      // No code is waiting when the password step came before the secret. After a detour from
      // #enroll the six digits are still in the state and go out again at once.
      if (!this.#hasCode()) return this.#generate()
      this.#set({ step: 'kod' })
      await this.#enroll()
    })
  }

  sendEmailLink(): Promise<void> {
    return this.#run(async () => {
      const text = translate(unsentLinkKey() ?? 'twoFactor.emailWyslano', { email: this.account.email })
      const sent: EnrollmentMessage = { kind: 'info', text }
      // As the rejection handler failureMessage gets only the error, so the kind comes from its
      // default.
      this.#set({ message: await sendEmailVerification().then(() => sent, failureMessage) })
    })
  }

  checkEmailConfirmed(): Promise<void> {
    return this.#run(async () => {
      try {
        if ((await reloadAccount()).emailVerified) await this.#generateAfresh()
        else this.#set({ message: { kind: 'niepotwierdzonyEmail', text: translate('twoFactor.emailNadal') } })
      } catch (error) {
        this.#set({ message: failureMessage(error, 'inny') })
      }
    })
  }

  #generateAfresh(): Promise<void> {
    forgetTotpSecret()
    return this.#generate()
  }

  async #generate(): Promise<void> {
    const { uid } = this.account
    try {
      const secret = pendingTotpSecret(uid) ?? (await generateTotpSecret())
      // For a reused secret this stores the same object again; a new one becomes available to the
      // next Enrollment.
      keepTotpSecret(uid, secret)
      this.#set({ step: 'kod', secret, code: '' })
    } catch (error) {
      console.warn('2FA: start konfiguracji', errorCode(error))
      const detour = detours[classifyAuthError(error)]
      this.#set({ secret: null, step: detour ?? 'blad', message: detour ? null : failureMessage(error) })
    }
  }

  async #enroll(): Promise<void> {
    try {
      // The secret is present here because both callers check #hasCode() first.
      await enrollTotp(this.#state.secret!, this.#state.code, factorName)
      forgetTotpSecret()
      this.#set({ step: 'gotowe' })
    } catch (error) {
      console.warn('2FA: potwierdzenie kodu', errorCode(error))
      const kind = classifyAuthError(error)
      if (kind === 'wygaslo') forgetTotpSecret()
      // On a detour the code is kept, and sent again once the person has confirmed who he is.
      const detour = detours[kind]
      this.#set(detour ? { step: detour } : { code: '', message: failureMessage(error) })
    }
  }

  #hasCode(): boolean {
    return this.#state.secret !== null && this.#state.code.length === otpCodeLength
  }

  /**
   * The busy check and the first #set happen without an await between them, so two quick presses
   * cannot both pass. An action must handle its own failures: a rejection would skip the last #set
   * and leave busy on.
   */
  async #run(action: () => Promise<void>): Promise<void> {
    if (this.#state.busy) return
    this.#set({ busy: true, message: null })
    await action()
    this.#set({ busy: false })
  }

  #set(change: Partial<EnrollmentState>): void {
    // A new object each time lets React notice the change by reference.
    this.#state = { ...this.#state, ...change }
    this.onChange(this.#state)
  }
}

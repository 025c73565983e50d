import { isPhoneWidth } from '@/platform/device'
import { verifyBiometricUnlock } from '../biometrics'
import { isTabLocked, isUnlockStale, markTabLocked, markUnlock, needsFullLogin } from '../deviceMarks'
import { hasPin, passesPin } from '../pin'

export type LockStatus = 'active' | 'idle' | 'locked'
/** "FULL_LOGIN": the last sign-in is too old for a PIN, and the person has been signed out. */
export type UnlockResult = boolean | 'FULL_LOGIN'

const idleAfterMs = 10 * 60_000
const lockAfterMs = 30 * 60_000
const inputEvents = ['mousedown', 'keydown', 'touchstart', 'click', 'wheel']

/** Keeps an unattended app from strangers: by inactivity on a desktop, by the age of the last unlock on a phone. */
export class AutoLock {
  #status: LockStatus = isTabLocked() && hasPin() ? 'locked' : 'active'
  #listeners = new Set<() => void>()
  #timers: ReturnType<typeof setTimeout>[] = []
  #countsInactivity = false
  #lastActivityAt = 0
  #wasSignedIn = false

  constructor(private readonly logOut: () => Promise<void>) {}

  status = (): LockStatus => this.#status

  subscribe = (listener: () => void): (() => void) => {
    this.#listeners.add(listener)
    return () => this.#listeners.delete(listener)
  }

  unlock = (pin: string): Promise<UnlockResult> => this.#unlockBy(() => passesPin(pin))

  unlockBiometric = (): Promise<UnlockResult> => this.#unlockBy(verifyBiometricUnlock)

  lockNow = (): void => {
    this.#clearTimers()
    markTabLocked(true)
    this.#show('locked')
  }

  /** Starts the rule that fits the window's width at this moment, and gives what stops it. */
  guardSession(): () => void {
    this.#wasSignedIn = true
    const listening = new AbortController()
    if (isPhoneWidth()) this.#watchReturns(listening.signal)
    else this.#watchActivity(listening.signal)

    return () => {
      listening.abort()
      this.#countsInactivity = false
      this.#clearTimers()
    }
  }

  /** Whoever forgot the PIN gets in by signing in anew. Not at the start, though, or a reload would unlock. */
  noteSignedOut(): void {
    if (this.#wasSignedIn) this.#resume()
  }

  #watchReturns(signal: AbortSignal): void {
    const lockIfStale = () => {
      if (hasPin() && isUnlockStale()) this.#show('locked')
    }
    lockIfStale()
    document.addEventListener('visibilitychange', () => document.hidden || lockIfStale(), { signal })
  }

  #watchActivity(signal: AbortSignal): void {
    this.#countsInactivity = true
    if (this.#status !== 'locked') this.#resume()

    const noteActivity = () => {
      if (this.#status === 'locked') return
      // Timers stand still while a laptop sleeps; the clock does not.
      if (Date.now() - this.#lastActivityAt >= lockAfterMs) this.lockNow()
      else this.#resume()
    }
    for (const name of inputEvents) {
      document.addEventListener(name, noteActivity, { capture: true, passive: true, signal })
    }
    // Not captured: a list that scrolls by itself says nothing about who sits in front of it.
    document.addEventListener('scroll', noteActivity, { passive: true, signal })
  }

  async #unlockBy(prove: () => Promise<boolean>): Promise<UnlockResult> {
    if (needsFullLogin()) {
      await this.logOut()
      return 'FULL_LOGIN'
    }
    if (!(await prove())) return false
    markUnlock()
    this.#resume()
    return true
  }

  #resume(): void {
    this.#clearTimers()
    markTabLocked(false)
    this.#show('active')
    if (!this.#countsInactivity) return
    this.#lastActivityAt = Date.now()
    this.#timers = [setTimeout(() => this.#show('idle'), idleAfterMs), setTimeout(this.lockNow, lockAfterMs)]
  }

  #clearTimers(): void {
    for (const timer of this.#timers) clearTimeout(timer)
  }

  #show(status: LockStatus): void {
    if (status === this.#status) return
    this.#status = status
    for (const listener of this.#listeners) listener()
  }
}

// What the sign-in screen and the lock leave on the device for each other.
import { isNativeApp } from '@/platform/device'
import { readStored, removeStored, writeStored } from '@/platform/deviceStore'

const lastLoginKey = 'kelvo_last_password_login'
const lastUnlockKey = 'kelvo_last_unlock'
const reloginReasonKey = 'kelvo_relogin_reason'
const tabLockedKey = 'kelvo_session_locked'

const hourMs = 3_600_000
const unlockLastsMs = 5 * hourMs
const browserLoginLastsMs = 7 * 24 * hourMs
const nativeLoginLastsMs = 30 * 24 * hourMs

/** A mark that is missing or unreadable is as old as can be. */
function ageOf(key: string, now: number): number {
  return now - (Number.parseInt(readStored(key) ?? '', 10) || 0)
}

/** After every sign-in, whatever its method. It proves more than a PIN, so it also lifts this tab's lock. */
export function markPasswordLogin(now = Date.now()): void {
  writeStored(lastLoginKey, String(now))
  forgetReloginReason()
  markUnlock(now)
  markTabLocked(false)
}

export function markUnlock(now = Date.now()): void {
  writeStored(lastUnlockKey, String(now))
}

export function needsFullLogin(now = Date.now()): boolean {
  return ageOf(lastLoginKey, now) > (isNativeApp() ? nativeLoginLastsMs : browserLoginLastsMs)
}

export function isUnlockStale(now = Date.now()): boolean {
  return ageOf(lastUnlockKey, now) > unlockLastsMs
}

/**
 * Why a session has ended: a week is over, the server does not know it after a restore, a new password or second factor
 * has replaced it, somebody has guessed at the PIN, or the page waits for the connection with nothing but the sign-in
 * screen.
 */
const reloginReasons = ['weekly', 'restored', 'replaced', 'pin', 'offline'] as const
export type ReloginReason = (typeof reloginReasons)[number]

/** Lets the sign-in screen say it. */
export function markRelogin(reason: ReloginReason): void {
  writeStored(reloginReasonKey, reason)
}

export function reloginReason(): ReloginReason | undefined {
  const stored = readStored(reloginReasonKey)
  return reloginReasons.find((reason) => reason === stored)
}

export function forgetReloginReason(): void {
  removeStored(reloginReasonKey)
}

export function markTabLocked(isLocked: boolean): void {
  if (isLocked) writeStored(tabLockedKey, '1', 'session')
  else removeStored(tabLockedKey, 'session')
}

export function isTabLocked(): boolean {
  return readStored(tabLockedKey, 'session') !== null
}

import { useLayoutEffect, useState, useSyncExternalStore } from 'react'
import { AutoLock, type LockStatus, type UnlockResult } from './lock/AutoLock'
import { clearPin, hasPin, savePin } from './pin'

export interface AutoLockState {
  status: LockStatus
  unlock: (pin: string) => Promise<UnlockResult>
  unlockBiometric: () => Promise<UnlockResult>
  savePin: (pin: string) => Promise<void>
  clearPin: () => void
  hasPin: () => boolean
  lockNow: () => void
}

/** The one lock of the app. Its operations keep their identity; `logOut` is called when a full sign-in is due. */
export function useAutoLock(isSignedIn: boolean, logOut: () => Promise<void>): AutoLockState {
  const [lock] = useState(() => new AutoLock(logOut))
  const status = useSyncExternalStore(lock.subscribe, lock.status)

  // Before the first paint, so that a phone which is due to lock never shows its content.
  useLayoutEffect(() => (isSignedIn ? lock.guardSession() : lock.noteSignedOut()), [lock, isSignedIn])

  const { unlock, unlockBiometric, lockNow } = lock
  return { status, unlock, unlockBiometric, savePin, clearPin, hasPin, lockNow }
}

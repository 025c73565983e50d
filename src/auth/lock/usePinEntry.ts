import { useEffect, useEffectEvent, useState } from 'react'
import { translate } from '@/core/texts/text'
import { pinLength } from '../pin'
import type { UnlockResult } from './AutoLock'

type Mode = 'unlock' | 'setup1' | 'setup2'

export interface PinLock {
  onUnlock: (pin: string) => Promise<UnlockResult>
  hasPin: () => boolean
  savePin: (pin: string) => Promise<void>
  onLogout: () => unknown
  /** After too many wrong PINs. It asks nothing: whoever sits there may not be the account's owner. */
  onTurnedAway: () => unknown
}

const maxAttempts = 5
/** Keys that were meant for what the lock has just covered are not taken for a PIN. */
const deafMs = 300
/** Long enough to see the last dot fill. */
const lastDotMs = 150
const farewellMs = 2500

/** The digits on the lock screen: a PIN to check, or a new one typed twice. */
export function usePinEntry({ onUnlock, hasPin, savePin, onTurnedAway }: PinLock) {
  const [mode, setMode] = useState<Mode>(() => (hasPin() ? 'unlock' : 'setup1'))
  const [entry, setEntry] = useState('')
  const [firstPin, setFirstPin] = useState('')
  const [message, setMessage] = useState('')
  const [wrongAttempts, setWrongAttempts] = useState(0)
  const [isReady, setIsReady] = useState(false)
  const isComplete = entry.length === pinLength
  const isOutOfAttempts = wrongAttempts >= maxAttempts

  function startOver(nextMode: Mode, nextMessage = '') {
    setMode(nextMode)
    setEntry('')
    setMessage(nextMessage)
  }

  async function check() {
    if ((await onUnlock(entry)) !== false) return
    const current = wrongAttempts + 1
    setWrongAttempts(current)
    const key = current < maxAttempts ? 'lock.invalidPin' : 'lock.tooManyAttempts'
    startOver('unlock', translate(key, { current, max: maxAttempts }))
  }

  async function askAgain() {
    setFirstPin(entry)
    startOver('setup2')
  }

  async function saveIfRepeated() {
    if (entry !== firstPin) return startOver('setup1', translate('lock.pinMismatch'))
    await savePin(entry)
    await onUnlock(entry)
  }

  function finishEntry() {
    const steps = { unlock: check, setup1: askAgain, setup2: saveIfRepeated }
    steps[mode]().catch((error) => {
      console.error('PIN error:', error)
      startOver(mode === 'unlock' ? 'unlock' : 'setup1', translate('errors.generic'))
    })
  }

  useAfter(deafMs, true, () => setIsReady(true))
  useAfter(lastDotMs, isComplete, finishEntry)
  useAfter(farewellMs, isOutOfAttempts, onTurnedAway)

  function change(nextEntry: string) {
    if (!isReady || isComplete || isOutOfAttempts) return
    setEntry(nextEntry)
    setMessage('')
  }

  return {
    mode,
    digitCount: entry.length,
    isReady,
    takesDigits: !isComplete && !isOutOfAttempts,
    isOutOfAttempts,
    message,
    setMessage,
    addDigit: (digit: string) => change(entry + digit),
    removeDigit: () => change(entry.slice(0, -1)),
  }
}

function useAfter(delayMs: number, isDue: boolean, action: () => unknown): void {
  const act = useEffectEvent(action)
  useEffect(() => {
    if (!isDue) return
    const timer = setTimeout(() => act(), delayMs)
    return () => clearTimeout(timer)
  }, [delayMs, isDue])
}

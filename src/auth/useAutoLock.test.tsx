/*
 * Checks the automatic lock in two layers: first the useAutoLock hook with the PIN and sign-in
 * marks it depends on, then LockScreen with its callbacks replaced by spies. Time is faked
 * throughout, so hours of idleness pass at once, and pass() also lets pending promises and React
 * updates settle. Browser storage is emptied before each test, because the lock, the PIN and the
 * sign-in mark are meant to outlive a single mount.
 */
import { act, fireEvent, render, renderHook, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { fakeShell } from '@/platform/fakeDevice'
import { enrollBiometric } from './biometrics'
import { markPasswordLogin } from './deviceMarks'
import { LockScreen } from './LockScreen'
import { clearPin, savePin } from './pin'
import { useAutoLock } from './useAutoLock'

const minute = 60_000
const day = 24 * 60 * minute
const logOut = vi.fn(async () => {})

/**
 * The flag tells the hook whether someone is signed in; rerender(true) or rerender(false) then
 * plays a sign-in or a sign-out.
 */
const mountLock = (isSignedIn = true) => renderHook((flag) => useAutoLock(flag, logOut), { initialProps: isSignedIn })
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))

beforeEach(() => {
  vi.useFakeTimers()
  localStorage.clear()
  sessionStorage.clear()
  logOut.mockClear()
  // Sets the last password sign-in to now, so unlocking is not refused for its age unless a test
  // moves the mark back.
  markPasswordLogin()
  // jsdom has no modal layer.
  Object.assign(HTMLDialogElement.prototype, { showModal: () => {}, close: () => {} })
})

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('a desktop dims after 10 minutes and locks after 30, counted from the last input', async () => {
  const { result } = mountLock()
  await pass(29 * minute)
  expect(result.current.status).toBe('idle')
  fireEvent.keyDown(document.body)
  await pass(9 * minute)
  expect(result.current.status).toBe('active')
  // 9 + 21 makes 30 minutes since the key press. The click comes too late to count as activity and
  // must not reopen the screen.
  await pass(21 * minute)
  fireEvent.click(document.body)
  expect(result.current.status).toBe('locked')
})

test('a laptop that slept through its timers locks at the first input', () => {
  const { result } = mountLock()
  // Moves the clock without firing any timer, as sleep does, so the lock has to come from
  // comparing times at the next input.
  vi.setSystemTime(Date.now() + 31 * minute)
  fireEvent.mouseDown(document.body)
  expect(result.current.status).toBe('locked')
})

test('a lock with a PIN outlives a reload, but not a sign-out; one without a PIN neither', async () => {
  act(mountLock().result.current.lockNow)
  expect(mountLock(false).result.current.status).toBe('active')

  await savePin('135790')
  expect(JSON.stringify({ ...localStorage })).not.toContain('135790')
  // After a reload the hook first sees nobody signed in, and that must not be mistaken for a
  // sign-out. Only the later change from true to false clears the lock, for the next mount too.
  const reloaded = mountLock(false)
  reloaded.rerender(true)
  expect(reloaded.result.current.status).toBe('locked')
  reloaded.rerender(false)
  expect([reloaded.result.current.status, mountLock().result.current.status]).toEqual(['active', 'active'])
})

// With a PIN the limit on a narrow screen lies between 299 and 301 minutes; without one even 301
// minutes do not lock.
test.each([
  [301, true, 'locked'],
  [299, true, 'active'],
  [301, false, 'active'],
])('a phone that returns after %i minutes (PIN: %s) is %s', async (minutes, withPin, status) => {
  vi.stubGlobal('innerWidth', 390)
  if (withPin) await savePin('135790')
  const { result } = mountLock()
  await pass(minutes * minute)
  fireEvent(document, new Event('visibilitychange'))
  expect(result.current.status).toBe(status)
})

// The age of the password sign-in outranks a correct PIN: 6 days pass in the browser and 8 do not,
// while the shell allows 29 and refuses 31. An empty PIN is simply wrong and signs nobody out.
test.each([
  ['135790', 6, 'browser', true],
  ['135791', 6, 'browser', false],
  ['', 6, 'browser', false],
  ['135790', 8, 'browser', 'FULL_LOGIN'],
  ['135790', 29, 'shell', true],
  ['135790', 31, 'shell', 'FULL_LOGIN'],
])('the PIN "%s", %i days after signing in, in the %s, gives %s', async (pin, days, place, answer) => {
  if (place === 'shell') fakeShell({})
  markPasswordLogin(Date.now() - days * day)
  await savePin('135790')
  const { result } = mountLock()
  act(result.current.lockNow)

  expect(await act(() => result.current.unlock(pin))).toBe(answer)
  expect(result.current.status).toBe(answer === true ? 'active' : 'locked')
  expect(logOut).toHaveBeenCalledTimes(answer === 'FULL_LOGIN' ? 1 : 0)
})

// Every write to storage throws here, yet a PIN saved in this session must still be checked
// properly: the wrong one refused, the right one accepted.
test('whose browser stores nothing comes back to a lock that opens', async () => {
  const refusal = vi.spyOn(Storage.prototype, 'setItem').mockImplementation(() => {
    throw new DOMException('Blocked', 'SecurityError')
  })
  markPasswordLogin()
  const { result } = mountLock()
  await pass(31 * minute)
  expect(result.current.status).toBe('locked')
  await savePin('135790')
  expect(await act(() => result.current.unlock('111111'))).toBe(false)
  expect(await act(() => result.current.unlock('135790'))).toBe(true)
  refusal.mockRestore()
  // This PIN never reached storage, so clearing localStorage before the next test would not remove
  // it.
  clearPin()
})

/**
 * onUnlock refuses by default, so each completed PIN counts as a wrong attempt.
 */
function showLockScreen(hasPin: boolean, onUnlockBiometric?: () => Promise<boolean>) {
  const lock = {
    onUnlock: vi.fn(async () => false),
    savePin: vi.fn(async () => {}),
    onLogout: vi.fn(),
    onTurnedAway: logOut,
  }
  render(
    <LockScreen
      user={{ email: 'ola@biuro.pl' }}
      hasPin={() => hasPin}
      onUnlockBiometric={onUnlockBiometric}
      {...lock}
    />,
  )
  return lock
}

async function type(digits: string) {
  for (const key of digits) fireEvent.keyDown(window, { key })
  await pass(300)
}

test('the lock screen ignores early and surplus digits, and signs out after the fifth wrong PIN', async () => {
  const { onUnlock } = showLockScreen(true)
  // These digits arrive right after rendering, before the pad accepts input. The 300 ms wait
  // inside type() lets it open for the next ones.
  await type('999999')
  // The seventh digit of each attempt must be dropped and not start the next PIN.
  for (let attempt = 0; attempt < 4; attempt++) await type('1234567')
  // getByText throws when the text is missing, so the bare call is an assertion.
  screen.getByText('Nieprawidłowy PIN (4/5 prób)')
  await type('123456')
  // A sixth attempt is ignored, which is why onUnlock has five calls. The sign-out follows only
  // after a delay that leaves time to read the message.
  await type('123456')
  screen.getByText(/Zbyt wiele błędnych prób/)
  expect(onUnlock.mock.calls).toEqual(Array.from({ length: 5 }, () => ['123456']))
  expect(logOut).not.toHaveBeenCalled()
  await pass(2500)
  expect(logOut).toHaveBeenCalledOnce()
})

test('a new PIN is stored only when it is repeated', async () => {
  const lock = showLockScreen(false)
  await pass(300)
  await type('111111')
  // A repeat that differs stores nothing and starts over, so the next two entries form a new pair.
  // The matching PIN is saved and then used to unlock.
  await type('222222')
  screen.getByText(/PINy się nie zgadzają/)
  await type('333333')
  await type('333333')
  expect([lock.savePin.mock.calls, lock.onUnlock.mock.calls]).toEqual([[['333333']], [['333333']]])
})

// The sensor refuses, and the count of one shows that it is not asked again when the person goes
// on to type a PIN.
test('an enrolled sensor is asked once by itself, and a refusal leaves the pad', async () => {
  fakeShell({ Biometric: { isAvailable: async () => ({ isAvailable: true }), verifyIdentity: async () => {} } })
  await enrollBiometric(null)
  const askSensor = vi.fn(async () => false)
  const { onUnlock } = showLockScreen(true, askSensor)
  await pass(300)
  screen.getByText(/Nie rozpoznano/)
  await type('123456')
  expect([askSensor.mock.calls.length, onUnlock.mock.calls.length]).toEqual([1, 1])
})

import { expect, test } from 'vitest'
import { chooseGate, type Gate, type GateFacts } from './chooseGate'

const settled: GateFacts = {
  user: { emailVerified: true, phone: '600700800' },
  profileState: 'found',
  isLockdownActive: false,
  phonePromptSkipped: false,
}
const awaitingCode = { emailVerified: false, smsActivationCode: 'due' }

test.each<[string, Partial<GateFacts>, Gate]>([
  ['nothing is missing', {}, 'open'],
  ['the profile is on its way', { profileState: 'loading', isLockdownActive: true }, 'start'],
  ['lockdown comes before sign-up', { profileState: 'missing', isLockdownActive: true }, 'lockdown'],
  ['there is no profile', { profileState: 'missing' }, 'signup'],
  ['a refused profile is not a missing one', { profileState: 'refused' }, 'open'],
  ['a code is due', { user: awaitingCode }, 'sms'],
  ['activated before, without a number', { user: { ...awaitingCode, isLegacyVerified: true } }, 'phone'],
  ['the number is blank', { user: { emailVerified: true, phone: ' ' } }, 'phone'],
  ['the question was skipped', { user: { emailVerified: true }, phonePromptSkipped: true }, 'open'],
  ['unverified, and no code is due', { user: { emailVerified: false } }, 'open'],
  ['a visitor answers nothing for the visited', { user: { emailVerified: true, isGhost: true } }, 'open'],
])('%s', (_case, facts, gate) => {
  expect(chooseGate({ ...settled, ...facts })).toBe(gate)
})

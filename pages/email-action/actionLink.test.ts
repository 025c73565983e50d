/*
 * Tests where a mail's link may send people and what a failed link says. Addresses outside the app
 * must fall back to its own start page, and no failure may carry the flag for a verified address.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { fakeServer } from '@/platform/fakeDevice'
import { continueAddress, followLink } from './actionLink'

const app = 'http://localhost:3000'

afterEach(() => vi.unstubAllGlobals())

// In the second case the app's address is only the user part before "@", and the host is another.
// The blob address has the app's origin, so only the check of its scheme turns it down.
test.each([
  [`${app}/?ref=7#start`, `${app}/?ref=7&verified=1#start`],
  [`${app}@evil.example/`, `${app}/?verified=1`],
  ['http://localhost:3001/', `${app}/?verified=1`],
  [`blob:${app}/x`, `${app}/?verified=1`],
  ['javascript:alert(1)', `${app}/?verified=1`],
])('the wish to continue at %s leads to %s', (continueUrl, address) => {
  expect(continueAddress(new URLSearchParams({ continueUrl }), 'verified')).toBe(address)
})

// The first query has no code, so it ends before the server is asked or the mode is looked at.
test.each([
  ['mode=resetPassword', '', 'Nie udało się zweryfikować', /oobCode/],
  ['oobCode=x', 'auth/invalid-action-code', 'Nie udało się zweryfikować', /już użyty/],
  ['oobCode=x&mode=resetPassword', 'auth/expired-action-code', 'Nie udało się otworzyć linku', /wygasł.*Zapomniałem/],
])('a failure of ?%s never passes as verified', async (query, code, title, reason) => {
  fakeServer([400, { code }])
  const ending = await followLink(new URLSearchParams(query))
  expect(ending).toMatchObject({ title, text: expect.stringMatching(reason) })
  // Searching the whole ending as text covers both button addresses at once.
  expect(JSON.stringify(ending)).not.toContain('verified=1')
})

import { expect, test } from 'vitest'
import { areSlipsApart, poprawnyEmail, readAddress, toLowerTrimmed } from './emails'

test.each([
  ['anna.nowak+polisy@biuro.com.pl', true],
  ['anna@biuro', false],
  ['anna@biuro.p', false],
  ['anna@nowak@biuro.pl', false],
  ['anna@biuro.pl\nBcc: x', false],
  [`${'a'.repeat(112)}@biuro.pl`, false],
])('%j is an address: %s', (email, isValid) => {
  expect(poprawnyEmail(email)).toBe(isValid)
})

test('an address that a Turkish keyboard has begun with a capital is the same one', () => {
  expect([readAddress('İpek@biuro.pl'), toLowerTrimmed(' İpek@biuro.pl')]).toEqual(['ipek@biuro.pl', 'ipek@biuro.pl'])
})

test.each([
  ['teresa.klso@wp.pl', 'teresa.klos@wp.pl', true],
  ['teresa.kls@wp.pl', 'teresa.klos@wp.pl', true],
  ['teresa.kloss@wp.pl', 'teresa.klos@wp.pl', true],
  ['teresa.klas@wp.pl', 'teresa.klos@wp.pl', true],
  ['teresa.klos@wp.pl', 'teresa.klos@wp.pl', false],
  ['teresa.klos@wp.pl', 'teresa.klos@op.pl', false],
  ['teresa.klos@wp.pl', 'teresa.klos1@wp.pl', false],
  ['teresa.klos@wp.pl', 'teresaklos@wp.pl', false],
  ['t.klos@wp.pl', 'j.klos@wp.pl', false],
  ['klos.teresa@wp.pl', 'teresa.klos@wp.pl', false],
])('%s is %s with a slip: %s', (one, other, areApart) => {
  expect([areSlipsApart(one, other), areSlipsApart(other, one)]).toEqual([areApart, areApart])
})

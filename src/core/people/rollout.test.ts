import { expect, test } from 'vitest'
import { hasPilotAccess, type PilotApplicant } from './rollout'

test.each<[string, PilotApplicant, boolean]>([
  ['the full module is closed even to the owner', { superAdmin: true, konfig: { wszyscy: true } }, false],
  ['the owner has the assistant without a switch', { superAdmin: true, tryb: 'pomocnik' }, true],
  ['everybody has what is open to all', { konfig: { wszyscy: true, pelny: true } }, true],
  ['an address matches in any case', { email: 'a@b.pl', konfig: { pelny: true, konta: [' A@B.pl '] } }, true],
  ['a listed office is admitted', { orgId: 'biuro', konfig: { pelny: true, biura: ['biuro'] } }, true],
  ['an office matches only exactly', { orgId: 'Biuro', konfig: { pelny: true, biura: ['biuro'] } }, false],
  ['empty entries admit nobody', { email: '', orgId: '', konfig: { pelny: true, konta: [''], biura: [''] } }, false],
])('%s', (_, applicant, isAdmitted) => {
  expect(hasPilotAccess(applicant)).toBe(isAdmitted)
})

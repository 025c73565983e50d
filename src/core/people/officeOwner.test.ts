/*
 * Checks that a manager acts as owner exactly when the founder no longer leads the office.
 */
import { expect, test } from 'vitest'
import type { Role } from '../records/user'
import { actsAsOwner } from './officeOwner'

const person = (email: string, role: Role, orgId = 'lipowa') => ({ email, role, orgId })
/**
 * The capital letter shows that addresses are compared regardless of case.
 */
const founder = 'Anna@lipowa.example'
const successor = person('ewa@lipowa.example', 'Manager Zespołu')

test.each([
  ['its founder leads it', person('anna@lipowa.example', 'Manager Zespołu'), [true, false]],
  ['its founder has become an adviser', person('anna@lipowa.example', 'Doradca'), [false, true]],
  ['its founder leads another one', person('anna@lipowa.example', 'Manager Zespołu', 'polna'), [false, true]],
])('who acts as the owner of an office while %s', (_when, one, expected) => {
  const acts = (me: typeof one) => actsAsOwner(me, { ownerEmail: founder }, [one, successor])
  // The founder's own answer counts only inside "lipowa": `actsAsOwner` judges him in whichever
  // office he belongs to.
  expect([one.orgId === 'lipowa' && acts(one), acts(successor)]).toEqual(expected)
})

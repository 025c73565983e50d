import { allOf, type Condition, not, where } from '../database/documents'

/** Whom every figure of an office counts as its clients: neither archived ones nor samples. */
export function officeClients(orgId: string): Condition {
  return allOf(where('orgId', '==', orgId), not(where('deleted', '==', true)), not(where('isDemo', '==', true)))
}

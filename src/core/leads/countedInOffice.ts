import { allOf, type Condition, not, where } from '../database/documents'

const marks = ['deleted', 'isSystemHidden', 'isDemo']

/** `isCountedClient` as a condition. */
export const countedClients = allOf(...marks.map((mark) => not(where(mark, '==', true))))

export function countedInOffice(orgId: string): Condition {
  return allOf(where('orgId', '==', orgId), countedClients)
}

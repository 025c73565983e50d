import { allOf, type Condition, not, where } from '../database/documents'

const marks = ['deleted', 'isSystemHidden', 'isDemo']

/** `isCountedClient` as a condition, for the clients of an office. */
export function officeClients(orgId: string): Condition {
  return allOf(where('orgId', '==', orgId), ...marks.map((mark) => not(where(mark, '==', true))))
}

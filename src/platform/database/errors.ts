import { DatabaseError, type Path } from '@/core/database/documents'
import { translate } from '@/core/texts/text'
import { errorCode, errorMessage } from '@/core/texts/userError'

export function connectionNeeded(): DatabaseError {
  return new DatabaseError('unavailable', translate('sek.database.potrzebnePolaczenie'))
}

export function isUnavailable(error: unknown): boolean {
  return errorCode(error) === 'unavailable'
}

/** Every refusal passes here, because many callers turn an error into an empty list. */
export function logRefusal(action: 'listen' | 'read' | 'count' | 'write', path: Path, error: unknown): void {
  if (isUnavailable(error)) return
  console.warn(`Database: ${action} ${path.join('/')} refused:`, errorCode(error) || errorMessage(error))
}

export function logStorageRefused(error: unknown): void {
  console.warn('Pamięć trwała bazy niedostępna, pracuję bez niej:', errorMessage(error))
}

/** One handler's fault must keep neither the other handlers nor the database from going on. */
export function tell<V>(handler: (value: V) => void, value: V): void {
  try {
    handler(value)
  } catch (error) {
    queueMicrotask(() => {
      throw error
    })
  }
}

/** An error that a person can act on. Its message is the sentence to show. */
export class UserError extends Error {
  override name = 'UserError'
}

/** What a caught value has to say, for the "reason" in an error toast. */
export function errorMessage(error: unknown): string {
  return error instanceof Error ? error.message : String(error)
}

/** The `code` of a database, account or file error; empty for any other. */
export function errorCode(error: unknown): string {
  return typeof error === 'object' && error !== null && 'code' in error ? String(error.code) : ''
}

/** The sentence for a failed action: the error's own where it has one, as a missing connection does. */
export function failureText(error: unknown, otherwise: string): string {
  return error instanceof UserError || errorCode(error) === 'unavailable' ? errorMessage(error) : otherwise
}

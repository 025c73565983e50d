import { DatabaseError, type DatabaseErrorCode } from '@/core/database/documents'
import type { Report } from '../live/Feed'
import { SqlFailure } from '../storage/sql'

/** All that a browser learns of an error. What is not plainly its own doing goes into the log. */
export function errorCodeFor(error: unknown, report: Report, doing: string): DatabaseErrorCode {
  if (!(error instanceof DatabaseError) || error instanceof SqlFailure) report(error, doing)
  return error instanceof DatabaseError ? error.code : 'unavailable'
}
